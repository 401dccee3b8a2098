using System.Diagnostics;
using Silk.NET.OpenGL;

namespace Engine;

// Meshes, with and without bones.
internal sealed unsafe partial class Painter
{
    const int Slices = 512;
    const uint ShadowBit = 0x80;

    int slice;
    Matrix4x4 unitView;
    readonly Vector4[] lights = new Vector4[EffectSource.MaxLights * 2];

    /// <summary>
    /// Models that follow each other at the same order are hidden by each other and by nothing else: they get a part of the depth
    /// buffer for themselves, nearer than that of all before them.
    /// </summary>
    /// <param name="nearest">Distance along the camera's axis.</param>
    public void BeginUnit(float nearest, float farthest)
    {
        Flush();
        if (testsDepth || Camera is null)
        {
            unitView = view;
            return;
        }
        if (slice == Slices)
        {
            SetState(Effects.Default, false, true);
            gl.Clear(ClearBufferMask.DepthBufferBit);
            slice = 0;
        }
        var p = Camera.Projection;
        if (p.M34 != 0)
            nearest = Math.Max(nearest, Camera.Near); // a body around the eye: what lies behind that has no depth
        unitView = view * Projections.Slice(DepthOf(p, nearest), DepthOf(p, farthest), slice++, Slices);
    }

    /// <param name="bones">Three columns a bone; a single one for a mesh without.</param>
    public void Mesh(
        Mesh mesh,
        Material material,
        PropertyValues? own,
        ReadOnlySpan<Vector4> bones,
        int layer,
        Texture? lightMap,
        Vector4 lightMapPlace
    )
    {
        Flush();
        if (mesh.Triangles.Length < 3)
            return;
        long began = Stopwatch.GetTimestamp();
        var gpu = mesh.Ready(device);
        var effect = material.Effect;
        bool skinned = bones.Length > 3;
        var program = device.Program(effect, new(1, Pass, material.KeywordBits, true, skinned, false, false));
        program.Use(device, material, own, effect.Solid ? unitView : view, Time.Now);
        program.SetBones(bones);
        program.SetLight(Camera is null ? default : Camera.Transform.Position, Light.Gather(layer, lights), lights);
        program.SetLightMap(device, lightMap, lightMapPlace);
        device.BindTexture(0, material.MainTexture ?? Texture2D.White);
        SetState(effect, testsDepth || effect.Solid, effect.Solid);
        if (effect.Solid)
        {
            gl.Enable(EnableCap.CullFace);
            gl.FrontFace(Camera.InvertCulling ? FrontFaceDirection.Ccw : FrontFaceDirection.CW);
        }
        gpu.Draw(gl);
        DrawCalls++;
        device.CountDriver(began);
    }

    /// <summary>The model pressed flat on the ground. Each pixel is darkened once, however many parts lie over each other there.</summary>
    public void Shadow(Mesh mesh, Material material, PropertyValues? own, ReadOnlySpan<Vector4> bones)
    {
        Flush();
        long began = Stopwatch.GetTimestamp();
        var gpu = mesh.Ready(device);
        var program = device.Program(material.Effect, new(1, 0, 0, true, bones.Length > 3, true, false));
        program.Use(device, material, own, view, Time.Now);
        program.SetBones(bones);
        program.SetShadow(material.Values, own);
        SetState(material.Effect, true, false);
        gl.Enable(EnableCap.StencilTest);
        gl.StencilMask(ShadowBit);
        gl.StencilFunc(StencilFunction.Notequal, unchecked((int)ShadowBit), ShadowBit);
        gl.StencilOp(StencilOp.Keep, StencilOp.Keep, StencilOp.Replace);
        gl.Enable(EnableCap.PolygonOffsetFill); // it lies in the ground's own plane
        gl.PolygonOffset(-2, -2);
        gpu.Draw(gl);
        gl.Disable(EnableCap.PolygonOffsetFill);
        DrawCalls++;
        device.CountDriver(began);
    }

    static float DepthOf(in Matrix4x4 projection, float distance) =>
        (distance * projection.M33 + projection.M43) / Math.Max(distance * projection.M34 + projection.M44, 1e-4f);
}
