namespace Engine;

/// <summary>
/// Compiles the programs of a material ahead. Drivers finish a program only when it first draws, for the state of that moment: so this
/// draws, in the ways that renderers do, triangles that cover no pixel.
/// </summary>
internal static class ShaderWarmUp
{
    static readonly Mesh puppet = Speck(weights: GpuMesh.FirstBoneOnly);
    static readonly Mesh skinned = Speck(weights: 0x7F80);

    /// <summary>Warms the material up. Do not call this from inside a drawable: the painter is busy then.</summary>
    public static void Run(Material material)
    {
        if (GraphicsDevice.Current is not { } device)
            return;
        var area = device.SetTarget(null);
        if (material.Effect.Solid)
            DrawModels(device.Painter, area, material);
        else
            DrawPictures(device.Painter, area, material);
    }

    static void DrawModels(Painter painter, PixelArea area, Material material)
    {
        ReadOnlySpan<Vector4> twoBones = stackalloc Vector4[6];
        painter.Begin(null, Matrix4x4.Identity, area, sharedDepth: true);
        DrawModel(painter, material, puppet, twoBones[..3]);
        DrawModel(painter, material, puppet, twoBones);
        DrawModel(painter, material, skinned, twoBones);
        painter.End();
    }

    static void DrawModel(Painter painter, Material material, Mesh mesh, ReadOnlySpan<Vector4> bones)
    {
        painter.Mesh(mesh, material, null, bones, 0, null, default);
        if (material.Effect.DropsShadow)
            painter.Shadow(mesh, material, null, bones);
    }

    static void DrawPictures(Painter painter, PixelArea area, Material material)
    {
        foreach (bool sharedDepth in (ReadOnlySpan<bool>)[false, true])
        {
            painter.Begin(null, Matrix4x4.Identity, area, sharedDepth);
            painter.Quad(material.MainTexture, material).Clear();
            painter.End();
        }
    }

    static Mesh Speck(uint weights) =>
        new()
        {
            Vertices = [Vector3.Zero],
            Triangles = [0, 0, 0],
            Skin = [(0, weights)],
        };
}
