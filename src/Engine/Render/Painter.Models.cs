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
    /// Begins a unit: consecutive models of one sorting order, which can hide only each other. The unit gets its own slice of the depth
    /// buffer, nearer than the slices of all earlier units.
    /// </summary>
    /// <param name="nearest">The distance of the unit's nearest point along the camera's axis.</param>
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
            nearest = Math.Max(nearest, Camera.Near); // the model surrounds the camera, and what lies behind the camera has no depth
        unitView = view * Projections.Slice(DepthOf(p, nearest), DepthOf(p, farthest), slice++, Slices);
    }

    /// <param name="bones">Three matrix columns for each bone; a single matrix for a mesh without bones.</param>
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
        var texture = material.MainTexture;
        var ambient = Light.Gather(Camera?.Room, layer, lights);
        var kind = new ProgramKind(
            GeometryOf(gpu, bones),
            material.KeywordBits,
            Pass,
            texture is null ? 0 : 1,
            OneSun: Light.IsOneSun(lights)
        );
        var program = device.Program(effect, kind);
        program.Use(device, material, own, effect.Solid ? unitView : view, Time.Now);
        program.SetBones(bones);
        program.SetLight(Camera is null ? default : Camera.Transform.Position, ambient, lights);
        program.SetLightMap(device, lightMap, lightMapPlace);
        if (texture is not null)
            device.BindTexture(0, texture);
        SetState(effect, testsDepth || effect.Solid, effect.Solid);
        if (effect.Solid)
            CullBackFaces(bones);
        gpu.Draw(gl);
        EndCall(gpu.TriangleCount, began);
    }

    /// <summary>
    /// Draws the model pressed flat on the ground. Each pixel is darkened once, however many parts lie over each other there.
    /// </summary>
    public void Shadow(Mesh mesh, Material material, PropertyValues? own, ReadOnlySpan<Vector4> bones)
    {
        Flush();
        long began = Stopwatch.GetTimestamp();
        var gpu = mesh.Ready(device);
        var program = device.Program(material.Effect, new(GeometryOf(gpu, bones), Shadow: true));
        program.Use(device, material, own, view, Time.Now);
        program.SetBones(bones);
        program.SetShadow(material.Values, own);
        SetState(material.Effect, true, false);
        CullBackFaces(bones); // the faces that look at the light cover the whole outline
        gl.Enable(EnableCap.StencilTest);
        gl.StencilMask(ShadowBit);
        gl.StencilFunc(StencilFunction.Notequal, unchecked((int)ShadowBit), ShadowBit);
        gl.StencilOp(StencilOp.Keep, StencilOp.Keep, StencilOp.Replace);
        gl.Enable(EnableCap.PolygonOffsetFill); // the shadow lies in the ground's own plane
        gl.PolygonOffset(-2, -2);
        gpu.Draw(gl);
        gl.Disable(EnableCap.PolygonOffsetFill);
        EndCall(gpu.TriangleCount, began);
    }

    void CullBackFaces(ReadOnlySpan<Vector4> bones)
    {
        gl.Enable(EnableCap.CullFace);
        gl.FrontFace(Camera.InvertCulling != Mirrors(bones) ? FrontFaceDirection.Ccw : FrontFaceDirection.CW);
    }

    /// <summary>
    /// Whether a model is shown mirrored, which turns the winding of its triangles round. The first bone that is not pressed flat decides
    /// for all: a mirrored part of a model has its triangles turned when the model is made.
    /// </summary>
    static bool Mirrors(ReadOnlySpan<Vector4> bones)
    {
        for (int i = 0; i + 2 < bones.Length; i += 3)
        {
            float volume = Vector3.Dot(Vector3.Cross(bones[i].AsVector3(), bones[i + 1].AsVector3()), bones[i + 2].AsVector3());
            if (volume != 0)
                return volume < 0;
        }
        return false;
    }

    static Geometry GeometryOf(GpuMesh mesh, ReadOnlySpan<Vector4> bones)
    {
        if (bones.Length <= 3)
            return Geometry.Rigid;
        return mesh.BlendsBones ? Geometry.BlendedBones : Geometry.OneBone;
    }

    static float DepthOf(in Matrix4x4 projection, float distance) =>
        (distance * projection.M33 + projection.M43) / Math.Max(distance * projection.M34 + projection.M44, 1e-4f);
}
