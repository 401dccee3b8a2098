using kq.city;
using kq.res;

namespace kq.siege;

/// <summary>The bar above a soldier or a building.</summary>
sealed class HitPointBar
{
    const string FillShader = "Game/Build/Sprite Fill2";

    readonly SpriteRenderer? fill;

    HitPointBar(Transform transform)
    {
        Transform = transform;
        fill = transform.Find("FillSprite")?.GameObject.GetComponent<SpriteRenderer>();
    }

    public Transform Transform { get; }

    /// <summary>Creates a bar on a unit. Returns null when the template cannot be loaded.</summary>
    public static HitPointBar? Create(string template, string name, Transform unit)
    {
        if (UnitParts.Create("fight2/" + template, name) is not { } bar)
            return null;
        if (bar.ChildCount > 0)
            AssetLoader2.Instance?.ReplaceShaderGo(bar.GetChild(0).GameObject, "", FillShader);
        bar.AttachTo(unit);
        return new HitPointBar(bar);
    }

    public static float FractionOf(float curHp, float maxHp) => maxHp > 0 ? curHp / maxHp : 0;

    public void Show(float fraction) => SpriteFill.Set(fill, fraction);
}
