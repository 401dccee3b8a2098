/*
 * Compiles and links the shader pair of an effect once, in the constructor, and notes where its
 * uniforms sit, so that drawing only uploads values. GraphicsDevice.Program builds and caches the
 * instances. Use comes first for a draw, because it makes the program current and OpenGL sends
 * uniforms to the current program; SetBones, SetLight, SetLightMap and SetShadow then add what
 * that kind of drawing needs. Sampler units are fixed at construction, and drawing only binds
 * textures to them.
 */
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>The shader program of one effect, compiled for one kind of drawing.</summary>
internal sealed unsafe class GpuProgram
{
    /// <summary>The number of texture units for pictures. The light map's unit follows, then the units that effects ask for.</summary>
    public const int Slots = 8;
    public const int LightMapUnit = 8;
    /// <summary>
    /// Units from here on go to the effect's own textures, in the order of its properties. They
    /// must stay below 15, the unit that GraphicsDevice binds for uploads.
    /// </summary>
    public const int FirstEffectUnit = 9;

    /// <summary>
    /// A property of the effect that the linked program really uses. Unit is -1 for anything but a
    /// texture; Place is -1 as well when there is no uniform with the suffix _ST.
    /// </summary>
    readonly record struct Input(int Id, Vector4 Default, bool IsNumber, int Location, int Place, int Unit);

    readonly GL gl;
    readonly uint name;
    readonly Input[] inputs;
    readonly int view;
    readonly int mainPlace;
    readonly int time;
    readonly int eye;
    readonly int ambient;
    readonly int lights;
    readonly int lightMapPlace;
    readonly int bones;
    readonly int h;
    readonly int shadowDir;
    readonly int shadowColor;

    /// <summary>
    /// Throws InvalidOperationException with the driver's log when compiling or linking fails.
    /// GraphicsDevice.Program catches it for effects other than the default one and puts the
    /// default effect in their place.
    /// </summary>
    public GpuProgram(GL gl, Effect effect, ProgramKind kind, bool indexSamplers = false)
    {
        this.gl = gl;
        var (vertex, fragment) = EffectSource.Build(effect, kind, indexSamplers);
        uint v = Compile(effect, ShaderType.VertexShader, vertex);
        uint f = Compile(effect, ShaderType.FragmentShader, fragment);
        name = gl.CreateProgram();
        gl.AttachShader(name, v);
        gl.AttachShader(name, f);
        gl.LinkProgram(name);
        if (gl.GetProgram(name, ProgramPropertyARB.LinkStatus) == 0)
            throw new InvalidOperationException($"Effect '{effect.Name}': {gl.GetProgramInfoLog(name)}");
        // After linking, the program runs without the shader objects; OpenGL frees them once they
        // are no longer attached.
        gl.DeleteShader(v);
        gl.DeleteShader(f);

        // Uniform calls act on the current program, so this must precede the sampler units. The
        // program keeps those units, so Use need not set them again.
        gl.UseProgram(name);
        for (int i = 0; i < Slots; i++)
            SetUnit($"uTex[{i}]", i);
        SetUnit("uLightMap", LightMapUnit);
        view = Find("uView");
        mainPlace = Find("_MainTex_ST");
        time = Find("uTime");
        eye = Find("uEye");
        ambient = Find("uAmbient");
        lights = Find("uLights");
        lightMapPlace = Find("uLightMapPlace");
        bones = Find("uBones");
        h = Find("_H");
        shadowDir = Find("_ShadowDir");
        shadowColor = Find("_ShadowColor");

        var found = new List<Input>();
        int unit = FirstEffectUnit;
        foreach (var p in effect.Properties)
        {
            int at = Find(p.Name);
            if (at < 0)
                continue;
            // Only a texture found in the program uses up a unit: of three textures whose second
            // is missing, the first gets 9 and the third gets 10.
            if (p.IsTexture)
                gl.Uniform1(at, unit);
            found.Add(new(p.Id, p.Default, p.Type == "float", at, p.IsTexture ? Find(p.Name + "_ST") : -1, p.IsTexture ? unit++ : -1));
        }
        inputs = [.. found];
    }

    /// <summary>
    /// Activates the program with a material's values. A renderer's own values override the material's; global values fill the gaps.
    /// </summary>
    public void Use(GraphicsDevice device, Material material, PropertyValues? own, in Matrix4x4 viewProjection, float seconds)
    {
        gl.UseProgram(name);
        fixed (Matrix4x4* m = &viewProjection)
            gl.UniformMatrix4(view, 1, false, (float*)m);
        if (time >= 0)
            gl.Uniform1(time, seconds);
        var values = material.Values;
        gl.Uniform4(mainPlace, values.TryGet(PropertyIds.MainTexPlace, out var place) ? place : new(1, 1, 0, 0));
        foreach (ref readonly var input in inputs.AsSpan())
        {
            if (input.Unit >= 0)
            {
                // A texture comes from the material, then from the globals, then falls back to
                // white; the renderer's own values are not asked.
                var texture = values.GetTexture(input.Id) ?? Shader.Globals.GetTexture(input.Id) ?? Texture2D.White;
                device.BindTexture(input.Unit, texture);
                // For a texture, the property's default stands in for a missing place, not for a
                // missing picture.
                if (input.Place >= 0)
                    gl.Uniform4(input.Place, values.TryGet(PropertyIds.PlaceOf(input.Id), out place) ? place : input.Default);
                continue;
            }
            var value = Resolve(input.Id, values, own, input.Default);
            if (input.IsNumber)
                gl.Uniform1(input.Location, value.X);
            else
                gl.Uniform4(input.Location, value);
        }
    }

    /// <summary>
    /// The first holder of the value wins: own, material, globals, then the default. If own holds 2
    /// and the material 5, the result is 2.
    /// </summary>
    static Vector4 Resolve(int id, PropertyValues values, PropertyValues? own, Vector4 otherwise) =>
        (own != null && own.TryGet(id, out var x)) || values.TryGet(id, out x) || Shader.Globals.TryGet(id, out x) ? x : otherwise;

    /// <summary>Uploads the bone matrices, three columns for each bone.</summary>
    public void SetBones(ReadOnlySpan<Vector4> columns)
    {
        // The count is in vectors, not bones: two bones make six.
        fixed (Vector4* p = columns)
            gl.Uniform4(bones, (uint)columns.Length, (float*)p);
    }

    public void SetLight(Vector3 from, Vector4 everywhere, ReadOnlySpan<Vector4> sources)
    {
        if (eye >= 0)
            gl.Uniform3(eye, from);
        if (ambient >= 0)
            gl.Uniform4(ambient, everywhere);
        if (lights < 0)
            return;
        fixed (Vector4* p = sources)
            gl.Uniform4(lights, (uint)sources.Length, (float*)p);
    }

    public void SetLightMap(GraphicsDevice device, Texture? map, Vector4 place)
    {
        // The location of the place tells whether the program uses the light map; without it,
        // neither the texture unit nor the uniform is touched.
        if (lightMapPlace < 0)
            return;
        device.BindTexture(LightMapUnit, map ?? Texture2D.White);
        gl.Uniform4(lightMapPlace, place);
    }

    public void SetShadow(PropertyValues values, PropertyValues? own)
    {
        // This value may differ for each renderer. Direction and colour pass null for own, so they
        // come from the material, the globals or zero.
        gl.Uniform1(h, Resolve(PropertyIds.H, values, own, default).X);
        gl.Uniform4(shadowDir, Resolve(PropertyIds.ShadowDir, values, null, default));
        gl.Uniform4(shadowColor, Resolve(PropertyIds.ShadowColor, values, null, default));
    }

    /// <summary>
    /// Gives -1 for a uniform that is absent or that the shader compiler dropped as unused. OpenGL
    /// ignores uploads to location -1, so callers may skip the test.
    /// </summary>
    int Find(string uniform) => gl.GetUniformLocation(name, uniform);

    void SetUnit(string sampler, int unit)
    {
        int at = Find(sampler);
        if (at >= 0)
            gl.Uniform1(at, unit);
    }

    uint Compile(Effect effect, ShaderType type, string source)
    {
        uint shader = gl.CreateShader(type);
        gl.ShaderSource(shader, source);
        gl.CompileShader(shader);
        if (gl.GetShader(shader, ShaderParameterName.CompileStatus) == 0)
            throw new InvalidOperationException($"Effect '{effect.Name}': {gl.GetShaderInfoLog(shader)}");
        return shader;
    }
}
