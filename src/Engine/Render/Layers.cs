namespace Engine;

/// <summary>Render layers, which are also the physics layers.</summary>
public static class Layers
{
    public const int Default = 0, IgnoreRay = 2, UI = 5, FitSkill = 8, SkillCam = 9, SlgMap = 10, SlgMapObj = 11, SlgEvent = 12,
        Slg = 13, DropItem = 14, UIEffect = 16, UIEmbededEffect = 17, Slg3D = 22;

    /// <summary>Names as content and scripts say them; -1 when there is no such layer.</summary>
    public static int IndexOf(string name) => throw new NotImplementedException();
    public static string NameOf(int layer) => throw new NotImplementedException();
    public static int Mask(params ReadOnlySpan<string> names) => throw new NotImplementedException();
    public static void SetTree(GameObject root, int layer) => throw new NotImplementedException();
}
