/*
 * Names the numbers of the layers and sets them on objects. A layer is a bit position in masks
 * such as a light's CullingMask: UI, 5, is the bit with value 32. Numbers must therefore stay from
 * 0 to 31.
 */
namespace Engine;

/// <summary>The render layers, which are also the physics layers.</summary>
public static class Layers
{
    public const int Default = 0;
    public const int IgnoreRay = 2;
    public const int UI = 5;
    public const int FitSkill = 8;
    public const int SkillCam = 9;
    public const int SlgMap = 10;
    public const int SlgMapObj = 11;
    public const int SlgEvent = 12;
    public const int Slg = 13;
    public const int DropItem = 14;
    public const int UIEffect = 16;
    public const int UIEmbededEffect = 17;
    public const int Slg3D = 22;

    /// <summary>
    /// Keys are matched exactly, case included, so "ui" finds nothing and gives -1. They differ in
    /// places from the constants' own names, as "SLG_3D" does.
    /// </summary>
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

    /// <summary>Returns the layer for a name that content and scripts use; -1 when there is no such layer.</summary>
    public static int IndexOf(string name) => names.GetValueOrDefault(name, -1);

    /// <summary>
    /// Sets the object first and then everything below it, overwriting whatever layers the children
    /// had. Children added later are not covered.
    /// </summary>
    public static void SetTree(GameObject root, int layer)
    {
        root.Layer = layer;
        for (int i = 0; i < root.Transform.ChildCount; i++)
            SetTree(root.Transform.GetChild(i).GameObject, layer);
    }
}
