namespace Engine;

/// <summary>Render layers, which are also the physics layers.</summary>
public static class Layers
{
    public const int Default = 0,
        IgnoreRay = 2,
        UI = 5,
        FitSkill = 8,
        SkillCam = 9,
        SlgMap = 10,
        SlgMapObj = 11,
        SlgEvent = 12,
        Slg = 13,
        DropItem = 14,
        UIEffect = 16,
        UIEmbededEffect = 17,
        Slg3D = 22;

    static readonly Dictionary<string, int> names = new(StringComparer.Ordinal)
    {
        ["Default"] = Default,
        ["Ignore Raycast"] = IgnoreRay,
        ["UI"] = UI,
        ["fitskill"] = FitSkill,
        ["skillcam"] = SkillCam,
        ["SLGMap"] = SlgMap,
        ["SLGMapObj"] = SlgMapObj,
        ["SLGEvent"] = SlgEvent,
        ["SLG"] = Slg,
        ["DropItem"] = DropItem,
        ["UIEffect"] = UIEffect,
        ["UIEmbededEffect"] = UIEmbededEffect,
        ["SLG_3D"] = Slg3D,
    };

    /// <summary>Names as content and scripts say them; -1 when there is no such layer.</summary>
    public static int IndexOf(string name) => names.GetValueOrDefault(name, -1);

    public static void SetTree(GameObject root, int layer)
    {
        root.Layer = layer;
        for (int i = 0; i < root.Transform.ChildCount; i++)
            SetTree(root.Transform.GetChild(i).GameObject, layer);
    }
}
