namespace Engine;

/// <summary>
/// Root of interface elements. With a camera its elements have real world positions seen by that camera; without one it lies over
/// everything and a unit is a logical pixel from the bottom left. Nested ones follow their parent's order unless they override it.
/// </summary>
public sealed class Canvas : Component
{
    public static IReadOnlyList<Canvas> All => throw new NotImplementedException();
    [Authored] public Camera? Camera { get; set; }
    /// <summary>Height of a root canvas in its own units; 0 keeps the size that the rectangle has.</summary>
    [Authored] public float ReferenceHeight { get; set; }
    /// <summary>Elements stay where the world puts them; nothing is fitted to the screen.</summary>
    [Authored] public bool WorldSpace { get; set; }
    [Authored] public bool OverrideSorting { get; set; }
    [Authored] public int SortingOrder { get; set; }
    [Authored] public int SortingLayer { get; set; }
    public bool IsRoot => throw new NotImplementedException();
    public Canvas Root => throw new NotImplementedException();
    /// <summary>Brings all layout and meshes up to date now.</summary>
    public static void UpdateAll() => throw new NotImplementedException();
}

/// <summary>Lets a canvas take input; nested ones need their own.</summary>
public sealed class GraphicRaycaster : Component;

public sealed class CanvasGroup : Component
{
    /// <summary>0.0009 is invisible and still hit.</summary>
    [Authored] public float Alpha { get; set; } = 1;
    [Authored] public bool Interactable { get; set; } = true;
    [Authored] public bool BlocksRaycasts { get; set; } = true;
    [Authored] public bool IgnoreParentGroups { get; set; }
}

/// <summary>Clips drawing and hits below to its rectangle.</summary>
public sealed class RectMask : Component;

/// <summary>Clips drawing and hits below to the shape of the graphic beside it.</summary>
public sealed class StencilMask : Component
{
    [Authored] public bool ShowGraphic { get; set; } = true;
}
