using System.Text;

namespace Engine;

/// <summary>Builds the source code of the shader programs.</summary>
internal static class EffectSource
{
    public const int MaxLights = 4;
    public const int MaxBones = 64;

    /// <summary>The extension that allows an index into an array of samplers which is no constant.</summary>
    public const string SamplerIndexing = "GL_ARB_gpu_shader5";

    /// <summary>
    /// The vertex shader. Stream vertices are in world space already; those of meshes are placed here, by one matrix or by bones.
    /// </summary>
    const string Vertex = """
        uniform mat4 uView; uniform vec4 _MainTex_ST; uniform float uTime;
        out vec2 uv; out vec2 place; out vec4 color; out vec3 world; out vec3 normal; out vec3 spot; out float along;
        #ifdef MESH
        layout(location = 0) in vec3 aPosition; layout(location = 1) in vec3 aNormal; layout(location = 2) in vec2 aUv;
        layout(location = 3) in vec4 aColor; layout(location = 4) in uvec4 aBones; layout(location = 5) in vec4 aWeights;
        uniform vec4 uBones[3 * BONES];
        vec3 at(int bone, vec4 p) { return vec3(dot(uBones[bone * 3], p), dot(uBones[bone * 3 + 1], p), dot(uBones[bone * 3 + 2], p)); }
        vec3 placed(vec4 p)
        {
            #if defined(ONE_BONE)
            return at(int(aBones.x), p);
            #elif defined(BLENDED_BONES)
            return at(int(aBones.x), p) * aWeights.x + at(int(aBones.y), p) * aWeights.y + at(int(aBones.z), p) * aWeights.z + at(int(aBones.w), p) * aWeights.w;
            #else
            return at(0, p);
            #endif
        }
        #else
        layout(location = 0) in vec3 aPosition; layout(location = 1) in vec2 aUv; layout(location = 2) in vec4 aColor; layout(location = 3) in float aAlong; layout(location = 4) in uint aSlot;
        flat out uint slot;
        #endif
        #ifdef SHADOW
        uniform float _H; uniform vec4 _ShadowDir;
        #endif
        #ifdef _CLIP_ON
        out vec3 seen;
        #endif
        void main()
        {
            place = aUv; uv = aUv * _MainTex_ST.xy + _MainTex_ST.zw; color = aColor; spot = aPosition;
            #ifdef MESH
            world = placed(vec4(aPosition, 1)); normal = placed(vec4(aNormal, 0)); along = aUv.x;
            #else
            world = aPosition; normal = vec3(0, 0, -1); slot = aSlot; along = aAlong;
            #endif
            #ifdef HAS_TranslateVector
            world += _TranslateVector.xyz;
            #endif
            #ifdef SHADOW
            world += _ShadowDir.xyz * ((_H - world.y) / min(_ShadowDir.y, -0.05));
            #endif
            gl_Position = uView * vec4(world, 1);
            #ifdef COVERS_VIEW
            gl_Position = vec4(sign(aUv - 0.5), -1, 1);
            #endif
            #ifdef _CLIP_ON
            seen = gl_Position.xyw;
            #endif
        }
        """;

    const string Fragment = """
        in vec2 uv; in vec2 place; in vec4 color; in vec3 world; in vec3 normal; in vec3 spot; in float along;
        uniform float uTime; uniform vec3 uEye; uniform vec4 uAmbient; uniform vec4 uLights[2 * LIGHTS];
        uniform sampler2D uLightMap; uniform vec4 uLightMapPlace;
        out vec4 result;

        #ifdef _CLIP_ON
        in vec3 seen;
        void clip() { vec2 at = seen.xy / seen.z; if (any(lessThan(at, _ClipRect.xy)) || any(greaterThan(at, _ClipRect.zw))) discard; }
        #else
        void clip() { }
        #endif

        vec4 tint(vec4 c, vec4 by) { return c * vec4(by.rgb * by.a, by.a); }
        vec4 fade(vec4 c, float by) { return c * by; }
        float grey(vec3 c) { return dot(c, vec3(0.299, 0.587, 0.114)); }
        float rim() { float x = 1.0 - abs(dot(normalize(normal), normalize(uEye - world))); return x * x; }
        vec3 baked() { return texture(uLightMap, place * uLightMapPlace.xy + uLightMapPlace.zw).rgb; }

        // directional lights have no range; point lights fade to nothing at theirs
        vec3 light()
        {
            vec3 sum = uAmbient.rgb, n = normalize(normal);
            #ifdef ONE_SUN
            sum += uLights[1].rgb * max(0.0, -dot(n, uLights[0].xyz));
            #else
            for (int i = 0; i < LIGHTS; i++)
            {
                vec4 at = uLights[i * 2], c = uLights[i * 2 + 1];
                vec3 way = at.w > 0.0 ? at.xyz - world : -at.xyz;
                float near = at.w > 0.0 ? clamp(1.0 - length(way) / at.w, 0.0, 1.0) : 1.0;
                sum += c.rgb * near * max(0.0, dot(n, normalize(way + vec3(0, 1e-6, 0))));
            }
            #endif
            return sum;
        }

        float speckle(vec2 p)
        {
            vec2 i = floor(p), f = fract(p); f = f * f * (3.0 - 2.0 * f);
            vec4 h = fract(sin(vec4(dot(i, vec2(127.1, 311.7)), dot(i + vec2(1, 0), vec2(127.1, 311.7)), dot(i + vec2(0, 1), vec2(127.1, 311.7)), dot(i + vec2(1, 1), vec2(127.1, 311.7)))) * 43758.5453);
            return mix(mix(h.x, h.y, f.x), mix(h.z, h.w, f.x), f.y);
        }

        // layers of the flat noise, so that a model is spotted from every side; stretched, since mixing pulls values to the middle
        float speckle(vec3 p)
        {
            float layer = floor(p.z), noise = mix(speckle(p.xy + layer * 17.0), speckle(p.xy + layer * 17.0 + 17.0), smoothstep(0.0, 1.0, fract(p.z)));
            return clamp(noise * 1.4 - 0.2, 0.0, 1.0);
        }

        // the part that is not dissolved yet glows at its edge
        vec4 dissolve(vec4 c, float amount, float noise)
        {
            float left = noise - amount * 1.02;
            if (amount > 0.0 && left < 0.0) discard;
            return amount > 0.0 && left < 0.08 ? vec4(c.a, c.a * 0.45, 0.0, c.a) : c;
        }
        """;

    /// <param name="indexSamplers">See <see cref="GraphicsDevice.IndexesSamplers"/>.</param>
    public static (string Vertex, string Fragment) Build(Effect effect, ProgramKind kind, bool indexSamplers)
    {
        var head = new StringBuilder("#version 330 core\n");
        if (indexSamplers)
            head.Append($"#extension {SamplerIndexing} : require\n");
        int bones = kind.Geometry is Geometry.OneBone or Geometry.BlendedBones ? MaxBones : 1;
        head.Append($"#define PASS {kind.Pass}\n#define LIGHTS {MaxLights}\n#define BONES {bones}\n");
        if (kind.Geometry != Geometry.Stream)
            head.Append("#define MESH\n");
        if (kind.Geometry == Geometry.OneBone)
            head.Append("#define ONE_BONE\n");
        if (kind.Geometry == Geometry.BlendedBones)
            head.Append("#define BLENDED_BONES\n");
        if (effect.CoversView)
            head.Append("#define COVERS_VIEW\n");
        if (kind.OneSun)
            head.Append("#define ONE_SUN\n");
        if (kind.Shadow)
            head.Append("#define SHADOW\n");
        for (int i = 0; i < effect.Keywords.Length; i++)
            if ((kind.Keywords >> i & 1) != 0)
                head.Append($"#define {effect.Keywords[i]}\n");
        foreach (var p in effect.Properties)
        {
            head.Append($"#define HAS{p.Name}\nuniform {p.Type} {p.Name};\n");
            if (p.IsTexture)
                head.Append($"uniform vec4 {p.Name}_ST;\n");
        }

        var fragment = new StringBuilder(head.ToString()).Append(Fragment).Append('\n').Append(Pictures(kind.Slots, indexSamplers));
        fragment.Append("vec4 shade(vec4 c)\n{\n").Append(effect.Code).Append("\n}\n");
        fragment.Append(
            kind switch
            {
                { Shadow: true } =>
                    "uniform vec4 _ShadowColor; void main() { clip(); result = vec4(_ShadowColor.rgb * _ShadowColor.a, _ShadowColor.a); }\n",
                { Mask: true } => "void main() { clip(); if (shade(tint(picture(uv), color)).a < 0.02) discard; result = vec4(1); }\n",
                _ => "void main() { clip(); result = shade(tint(picture(uv), color)); }\n",
            }
        );
        return (head + Vertex, fragment.ToString());
    }

    /// <summary>Returns the source of the shader function that samples the texture in a vertex's slot.</summary>
    static string Pictures(int slots, bool indexSamplers)
    {
        if (slots == 0)
            return "uniform sampler2D uTex[1];\nvec4 picture(vec2 p) { return vec4(1); }\n";
        var s = new StringBuilder($"uniform sampler2D uTex[{slots}];\n");
        if (slots > 1)
            s.Append("flat in uint slot;\n");
        s.Append("vec4 picture(vec2 p)\n{\nvec4 c;\n");
        if (slots > 1 && indexSamplers)
            s.Append("c = texture(uTex[slot], p);\n");
        else
        {
            for (int i = 0; i < slots - 1; i++)
                s.Append($"if (slot == {i}u) c = texture(uTex[{i}], p); else ");
            s.Append($"c = texture(uTex[{slots - 1}], p);\n");
        }
        return s.Append("return c;\n}\n").ToString();
    }
}
