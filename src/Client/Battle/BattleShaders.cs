using kq.res;

namespace kq.battlescene;

/// <summary>Gives battle models the shaders that drop a shadow, and compiles the battle's shaders ahead of their use.</summary>
public static class BattleShaders
{
    public const string HERO = "Custom/role_battle";
    public const string SOLDIER = "Custom/role_Solider";

    /// <summary>The shaders that models and their weapons come with; none drops a shadow.</summary>
    static readonly string[] withoutShadow = ["Custom/role", "Custom/role_Hero_Battle2", "Custom/role_Soldier_Battle2"];

    static readonly string[] ofFigures = [HERO, SOLDIER, "Custom/dissolve", "Custom/TextureAlpha"];
    static readonly string[] ofPictures = ["Effect/Blend", "Effect/Add", "Unlit/Overlay"];

    /// <summary>
    /// Swaps in a shader with a shadow. Every copy that enters the field needs this: the material is shared, and panels swap the shader
    /// back.
    /// </summary>
    /// <param name="shader"><see cref="HERO"/> or <see cref="SOLDIER"/>.</param>
    public static void Apply(GameObject model, string shader)
    {
        foreach (string original in withoutShadow)
            AssetLoader2.Instance?.ReplaceShader(model, original, shader);
    }

    /// <summary>A task that compiles one shader a frame during loading, so that no fight stalls at its first death or spark.</summary>
    public static IEnumerator WarmUp()
    {
        foreach (string name in ofFigures)
        {
            yield return null; // also before the first shader: programs depend on the lights, which start with the map
            Shader.Find(name)?.WarmUp();
        }
        foreach (string name in ofPictures)
        {
            yield return null;
            Shader.Find(name)?.WarmUp(Texture2D.White);
        }
    }
}
