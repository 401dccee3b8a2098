namespace Engine;

/// <summary>Something that stands in the drawing list of the cameras.</summary>
public abstract class Renderer : Component
{
    /// <summary>All renderers share it; writes reach every user.</summary>
    [Authored] public Material? SharedMaterial { get; set; }
    /// <summary>An own copy, made on first access.</summary>
    public Material? Material { get; set; }
    public IReadOnlyList<Material> SharedMaterials { get; set; } = [];
    public Bounds Bounds => throw new NotImplementedException();
    [Authored] public int SortingOrder { get; set; }
    [Authored] public int SortingLayer { get; set; }
    [Authored] public int LightmapIndex { get; set; } = -1;
    [Authored] public Vector4 LightmapScaleOffset { get; set; } = new(1, 1, 0, 0);
    /// <summary>A value for this renderer alone, above that of its material.</summary>
    public void SetOwnFloat(string property, float value) => throw new NotImplementedException();
}

/// <summary>Vertices and triangles; front faces wind clockwise. Fill it anew as often as you like.</summary>
public sealed class Mesh : EngineObject
{
    public Vector3[] Vertices { get; set; } = [];
    public Vector3[] Normals { get; set; } = [];
    public Vector2[] Uv { get; set; } = [];
    public Color[] Colors { get; set; } = [];
    public int[] Triangles { get; set; } = [];
    public Bounds Bounds => throw new NotImplementedException();
    public void Clear() => throw new NotImplementedException();
    /// <summary>After arrays were changed in place.</summary>
    public void Apply() => throw new NotImplementedException();
    public void RecalculateNormals() => throw new NotImplementedException();
    public void RecalculateBounds() => throw new NotImplementedException();
}

public sealed class MeshFilter : Component
{
    [Authored] public Mesh? Mesh { get; set; }
}

public sealed class MeshRenderer : Renderer;

public sealed class SkinnedMeshRenderer : Renderer
{
    [Authored] public Mesh? Mesh { get; set; }
    [Authored] public Transform? RootBone { get; set; }
}

public enum SpriteDrawMode { Simple, Sliced, Tiled }

public sealed class SpriteRenderer : Renderer
{
    [Authored] public Sprite? Sprite { get; set; }
    [Authored] public Color Color { get; set; } = Color.White;
    [Authored] public bool FlipX { get; set; }
    [Authored] public bool FlipY { get; set; }
    [Authored] public SpriteDrawMode DrawMode { get; set; }
    /// <summary>In world units, for sliced and tiled ones.</summary>
    [Authored] public Vector2 Size { get; set; }
}

public sealed class LineRenderer : Renderer
{
    /// <summary>World points.</summary>
    [Authored] public Vector3[] Points { get; set; } = [];
    [Authored] public float StartWidth { get; set; } = 0.1f;
    [Authored] public float EndWidth { get; set; } = 0.1f;
    [Authored] public Color StartColor { get; set; } = Color.White;
    [Authored] public Color EndColor { get; set; } = Color.White;
    public void SetPoint(int index, Vector3 world) => throw new NotImplementedException();
}

public sealed class TrailRenderer : Renderer
{
    [Authored] public float Time { get; set; } = 1;
    [Authored] public float StartWidth { get; set; } = 0.1f;
    [Authored] public float EndWidth { get; set; }
    [Authored] public Color StartColor { get; set; } = Color.White;
    [Authored] public Color EndColor { get; set; } = Color.Clear;
    public void Clear() => throw new NotImplementedException();
}

/// <summary>Text that stands in the world.</summary>
public sealed class WorldText : Renderer
{
    [Authored] public string Text { get; set; } = "";
    [Authored] public Color Color { get; set; } = Color.White;
    [Authored] public int FontSize { get; set; } = 24;
    [Authored] public Font? Font { get; set; }
    /// <summary>World units a font pixel.</summary>
    [Authored] public float CharacterSize { get; set; } = 0.01f;
}

/// <summary>A directional or point light; the main light drives the planar shadow.</summary>
public sealed class Light : Component
{
    [Authored] public bool IsMain { get; set; }
    [Authored] public bool Directional { get; set; } = true;
    [Authored] public Color Color { get; set; } = Color.White;
    [Authored] public float Intensity { get; set; } = 1;
    [Authored] public float Range { get; set; } = 10;
    [Authored] public int CullingMask { get; set; } = -1;
}

/// <summary>The scene's light maps.</summary>
public static class LightMaps
{
    /// <summary>A copy when read.</summary>
    public static Texture2D?[] Maps { get; set; } = [];
    /// <summary>Planar shadows of models on the ground at height "_H".</summary>
    public static bool Shadows { get; set; }
}
