namespace Engine;

/// <summary>What a shader reads from its material. Textures also have an offset and a scale.</summary>
internal readonly record struct EffectProperty(string Name, Vector4 Default, string Type)
{
    public int Id { get; } = PropertyIds.Of(Name);
    public bool IsTexture => Type == "sampler2D";
}

/// <summary>
/// A named way of drawing: code that turns the colour of a picture into the colour of a pixel, both multiplied by their opacity.
/// </summary>
internal sealed class Effect(string name, string code, params EffectProperty[] own)
{
    /// <summary>The keyword that clips any effect to "_ClipRect": left, bottom, right and top of the view, each from -1 to 1.</summary>
    public const string Clip = "_CLIP_ON";
    static readonly EffectProperty clipRect = new("_ClipRect", new(-1, -1, 1, 1), "vec4");

    public string Name => name;
    public string Code => code;
    public EffectProperty[] Properties { get; } = [.. own, clipRect];
    public int Queue { get; init; } = DrawList.Transparent;

    /// <summary>Whether the effect is solid: it writes depth and hides what lies behind.</summary>
    public bool Solid { get; init; }
    public bool DropsShadow { get; init; }

    /// <summary>The effect overwrites the target's pixels instead of blending over them.</summary>
    public bool Replaces { get; init; }

    /// <summary>
    /// The effect's quad, which shows a whole texture, is stretched over the view and lies in front of all that is drawn so far.
    /// </summary>
    public bool CoversView { get; init; }
    public string[] Keywords { get; init; } = [Clip];

    /// <summary>Whether both effects use the same programs. Several names may stand for one effect, which is then compiled once.</summary>
    public bool HasProgramsOf(Effect other) =>
        Code == other.Code && Properties.SequenceEqual(other.Properties) && Keywords.SequenceEqual(other.Keywords);
}

/// <summary>All named effects. The names and properties are known to content and scripts.</summary>
internal static class Effects
{
    static readonly Vector4 One = Vector4.One;
    static readonly Vector4 Zero = Vector4.Zero;

    static EffectProperty Number(string name, float value = 0) => new(name, new(value, 0, 0, 0), "float");

    static EffectProperty Colour(string name, Vector4? value = null) => new(name, value ?? One, "vec4");

    static EffectProperty Picture(string name) => new(name, new(1, 1, 0, 0), "sampler2D");

    static readonly EffectProperty[] role =
    [
        Colour("_Color"),
        Number("_Alpha", 1),
        Number("_RimLight"),
        Number("_TeamColor"),
        Colour("_To"),
        Number("_Light", 1),
    ];
    const string SideColorCode = "c.rgb *= mix(vec3(1), _To.rgb, _TeamColor * 0.6) * light();\n";
    const string RoleCode =
        SideColorCode
        + """
            c.rgb *= _Light;
            c.rgb += c.a * _RimLight * (0.5 + rim());
            return fade(tint(c, _Color), _Alpha);
            """;

    static readonly EffectProperty[] particle = [Colour("_TintColor"), Colour("_2Color"), Picture("_TEX2")];
    const string ParticleCode = """
        c *= texture(_TEX2, place * _TEX2_ST.xy + _TEX2_ST.zw);
        c = tint(tint(c, _TintColor), _2Color);
        """;

    static readonly EffectProperty[] building =
    [
        Colour("_Color"),
        Colour("_TranslateVector", Zero),
        Number("_ColorChange"),
        Number("_MinBrightness"),
        Number("_IsGray"),
    ];

    public static readonly Effect Default = new("UI/Default", "return tint(c, _Color);", Colour("_Color"));

    /// <summary>The effect that copies whole pictures without blending.</summary>
    public static readonly Effect Copy = new("Camera/Copy", "return c;") { Replaces = true };

    public static readonly Effect[] All =
    [
        Default,
        Copy,
        new("UI/DefaultETC1", "return tint(fade(c, texture(_AlphaTex, uv).r), _Color);", Colour("_Color"), Picture("_AlphaTex")),
        new(
            "UI/Custom/Default",
            """
            c.rgb *= _Strength;
            c.rgb = mix(c.rgb, vec3(grey(c.rgb)), _IsGray);
            #ifdef DISSOLVEA
            c = dissolve(c, _BurnAmount, speckle(place * 24.0));
            #endif
            return tint(c, _Color);
            """,
            Colour("_Color"),
            Number("_Strength", 1),
            Number("_BurnAmount"),
            Number("_IsGray")
        )
        {
            Keywords = [Effect.Clip, "DISSOLVEA"],
        },
        new("UI/Model", "c.rgb *= _Light; return tint(c, _Color);", Colour("_Color"), Number("_Light", 1)),
        new("UI/Glass", "return tint(texture(_GrabTex, place), _Color) * c.a;", Colour("_Color"), Picture("_GrabTex")),
        new(
            "Unlit/Transparent",
            """
            c.rgb = mix(c.rgb, vec3(grey(c.rgb)), _LuminosityAmount);
            return fade(tint(c, _Color), _Transparency * _Alpha);
            """,
            Colour("_Color"),
            Number("_Transparency", 1),
            Number("_Alpha", 1),
            Number("_LuminosityAmount")
        ),
        new(
            "Unlit/Overlay",
            "return fade(tint(vec4(1), _Color), clamp(_Transparency, 0.0, 1.0));",
            Colour("_Color"),
            Number("_Transparency", 1)
        )
        {
            CoversView = true,
        },
        Role("Custom/role"),
        Role("Custom/role_ui"),
        Role("Custom/role_battle", true),
        Role("Custom/role_Hero_Battle2", true),
        Role("Custom/role_Soldier_Battle2", true),
        Role("Custom/role_Solider", true),
        new(
            "Custom/TextureAlpha",
            "c.rgb *= light(); return fade(tint(c, _Color), _Transparency * _Alpha);",
            Colour("_Color"),
            Number("_Transparency", 0.4f),
            Number("_Alpha", 1)
        )
        {
            Solid = true,
        },
        new(
            "Custom/dissolve",
            SideColorCode + "return tint(dissolve(c, _BurnAmount, speckle(spot * 9.0)), _Color);",
            Colour("_Color"),
            Number("_TeamColor"),
            Colour("_To"),
            Number("_BurnAmount")
        )
        {
            Queue = 2451,
            Solid = true,
        },
        new("Custom/Lightmap/Unlit", "c.rgb *= baked(); return fade(tint(c, _Color), _Alpha);", Colour("_Color"), Number("_Alpha", 1))
        {
            Queue = 2000,
            Solid = true,
        },
        new(
            "Custom/HeighAlphaTrans",
            """
            float up = clamp(spot.y / max(_MaxHeightToAlpha, 0.001), 0.0, 1.0);
            c.rgb += c.a * _MainColor.rgb * rim() * _RimIntensity * 0.25;
            return fade(tint(c, _Color), mix(_MainColor.a, 1.0, up));
            """,
            Colour("_Color"),
            Colour("_MainColor"),
            Number("_RimIntensity"),
            Number("_MaxHeightToAlpha", 1)
        )
        {
            Solid = true,
        },
        new("Game/Build/Sprite Fill2", "if (uv.x >= _Fill) discard; return tint(c, _Color);", Colour("_Color"), Number("_Fill", 1)),
        new(
            "Game/Build/Sprite Fill With Block",
            "if (uv.x >= _Fill) discard; return tint(c, _Color);",
            Colour("_Color"),
            Number("_Fill", 1)
        ),
        new(
            "Game/Build/Sprite Flash and Translate",
            """
            c.rgb = mix(c.rgb, vec3(grey(c.rgb)), _IsGray);
            if (_ColorChange > 0.0) c.rgb *= mix(_MinBrightness, 1.0, 0.5 + 0.5 * cos(uTime * 6.2831853 / _ColorChange));
            return tint(c, _Color);
            """,
            building
        ),
        new("Effect/Blend", ParticleCode + "\nreturn c;", particle),
        new("Effect/Add", ParticleCode + "\nreturn vec4(c.rgb, 0.0);", particle),
        // the part of the route that was walked already is fainter
        new(
            "Line/March",
            "return fade(tint(c, _Color), _A * (along < _Pos ? 0.35 : 1.0));",
            Colour("_Color"),
            Number("_A", 1),
            Number("_Pos")
        ),
        new(
            "Camera/Fade",
            """
            #if PASS == 2
            return _AddColor;
            #else
            return vec4(_Color.rgb * _A, _A);
            #endif
            """,
            Colour("_Color", new(0, 0, 0, 1)),
            Number("_A"),
            Colour("_AddColor", Zero)
        ),
        // pass 0 shrinks the picture; passes 1 to 4 blur it vertically and horizontally in turn
        new(
            "Camera/Blur",
            """
            vec2 way = _BlurSize / vec2(textureSize(uTex[0], 0));
            #if PASS == 0
            return 0.25 * (picture(uv + way * vec2(0.5, 0.5)) + picture(uv + way * vec2(-0.5, 0.5)) + picture(uv + way * vec2(0.5, -0.5)) + picture(uv + way * vec2(-0.5, -0.5)));
            #else
            way *= PASS == 1 || PASS == 3 ? vec2(0, 1) : vec2(1, 0);
            return 0.4 * c + 0.24 * (picture(uv + way) + picture(uv - way)) + 0.06 * (picture(uv + way * 2.0) + picture(uv - way * 2.0));
            #endif
            """,
            Number("_BlurSize", 1)
        )
        {
            Replaces = true,
        },
        new(
            "Camera/Progressive Blur",
            """
            vec2 way = _blurSizeXY / vec2(textureSize(uTex[0], 0));
            vec4 sum = c * 0.2;
            for (int i = 0; i < 8; i++) sum += 0.1 * picture(uv + way * vec2(cos(float(i) * 0.7854), sin(float(i) * 0.7854)));
            return sum;
            """,
            Number("_blurSizeXY", 1)
        )
        {
            Replaces = true,
        },
    ];

    static Effect Role(string name, bool shadow = false) =>
        new(name, RoleCode, role)
        {
            Queue = 2451,
            Solid = true,
            DropsShadow = shadow,
        };
}

/// <summary>Maps the names of shader properties to small integer ids.</summary>
internal static class PropertyIds
{
    static readonly Dictionary<string, int> ids = [];

    public static readonly int MainTex = Of("_MainTex");
    public static readonly int MainTexPlace = PlaceOf(MainTex);
    public static readonly int H = Of("_H");
    public static readonly int ShadowDir = Of("_ShadowDir");
    public static readonly int ShadowColor = Of("_ShadowColor");

    public static int Of(string name)
    {
        if (!ids.TryGetValue(name, out int id))
            ids[name] = id = ids.Count * 2;
        return id;
    }

    /// <summary>Returns the id under which the offset and scale of a texture property are kept.</summary>
    public static int PlaceOf(int texture) => texture + 1;
}
