/// <summary>Fades everything drawn below the object, not the object's own graphic.</summary>
[LuaHandle]
public partial class MTweenAlpha : MTweenValue<float>
{
    List<Graphic>? list;
    float _alpha;

    public MTweenAlpha() => from = to = 1;

    public override float value
    {
        get => alpha;
        set => alpha = value;
    }

    /// <summary>
    /// Reads the alpha of the first graphic and sets that of all. Graphics that are added below after the first use are left out.
    /// </summary>
    public float alpha
    {
        get => _alpha = Graphics.Count > 0 ? Graphics[0].Color.A : _alpha;
        set
        {
            _alpha = value;
            foreach (var graphic in Graphics)
                if (graphic != null)
                    graphic.Color = graphic.Color.WithAlpha(value);
        }
    }

    public static MTweenAlpha Begin(GameObject go, float duration, float alpha) => Begin<MTweenAlpha>(go, duration, alpha);

    protected override void OnUpdate(float factor, bool isFinished) => alpha = float.Lerp(from, to, Math.Clamp(factor, 0, 1));

    List<Graphic> Graphics
    {
        get
        {
            if (list != null)
                return list;
            list = [.. GetComponentsInChildren<Graphic>(true)];
            list.RemoveAll(graphic => graphic.GameObject == GameObject);
            return list;
        }
    }
}
