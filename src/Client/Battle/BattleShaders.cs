using kq.res;

namespace kq.battlescene;

/// <summary>The shaders of the battlefield: those of figures that drop a shadow, and compiling ahead.</summary>
public static class BattleShaders
{
    public const string HERO = "Custom/role_battle";
    public const string SOLDIER = "Custom/role_Solider";

    /// <summary>What figures and their arms come with.</summary>
    static readonly string[] withoutShadow = ["Custom/role", "Custom/role_Hero_Battle2", "Custom/role_Soldier_Battle2"];

    static readonly string[] ofFigures = [HERO, SOLDIER, "Custom/dissolve", "Custom/TextureAlpha"];
    static readonly string[] ofPictures = ["Effect/Blend", "Effect/Add", "Unlit/Overlay"];

    /// <summary>Needed for every copy that comes onto the field: the material is shared, and panels swap it back.</summary>
    /// <param name="shader"><see cref="HERO"/> or <see cref="SOLDIER"/>.</param>
    public static void Apply(GameObject model, string shader)
    {
        foreach (string original in withoutShadow)
            AssetLoader2.Instance?.ReplaceShader(model, original, shader);
    }

    /// <summary>A task for the time of loading: one shader a frame, so that no fight stalls at its first death or spark.</summary>
    public static IEnumerator WarmUp()
    {
        foreach (string name in ofFigures)
        {
            yield return null; // also before the first: programs depend on the lights, which start with the map
            Shader.Find(name)?.WarmUp();
        }
        foreach (string name in ofPictures)
        {
            yield return null;
            Shader.Find(name)?.WarmUp(Texture2D.White);
        }
    }
}
