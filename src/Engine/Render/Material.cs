namespace Engine;

/// <summary>
/// A shader with values, shared by reference. A value for a property that the shader lacks is kept silently, and applies once the material
/// gets a shader that has the property.
/// </summary>
public sealed class Material : EngineObject
{
    readonly PropertyValues values = new();
    readonly HashSet<string> keywords = [];
    Shader? shader;
    int? queue;

    public Material(Shader? shader)
    {
        this.shader = shader;
        Name = shader?.Name ?? "";
    }

    internal static Material Picture { get; } = new(Shader.Default) { Name = "Picture" };

    public Shader? Shader
    {
        get => shader;
        set
        {
            shader = value;
            KeywordBits = FindKeywordBits();
        }
    }

    public int RenderQueue
    {
        get => queue ?? Effect.Queue;
        set => queue = value;
    }
    public Texture? MainTexture
    {
        get => GetTexture("_MainTex");
        set => SetTexture("_MainTex", value);
    }
    public Color Color
    {
        get => GetColor("_Color");
        set => SetColor("_Color", value);
    }

    /// <summary>
    /// Whether the material's bundle has been closed. The material still draws, but reopening the bundle gives a new one.
    /// </summary>
    public bool IsUnloaded { get; internal set; }

    /// <summary>Returns a copy named "… (Instance)".</summary>
    public Material Clone()
    {
        var copy = new Material(shader);
        copy.CopyFrom(this);
        copy.Name = Name.EndsWith(" (Instance)", StringComparison.Ordinal) ? Name : Name + " (Instance)";
        return copy;
    }

    public void CopyFrom(Material other)
    {
        queue = other.queue;
        values.CopyFrom(other.values);
        keywords.Clear();
        keywords.UnionWith(other.keywords);
        Shader = other.shader;
    }

    /// <summary>
    /// Compiles the shader programs that this material needs, shadows included; else compiling holds up the first frame that shows the
    /// material. Call this while a scene loads, once its lights stand, one material a frame. Nothing shows on the screen, and a second call
    /// costs next to nothing.
    /// </summary>
    public void WarmUp() => ShaderWarmUp.Run(this);

    public bool Has(string property)
    {
        if (property == "_MainTex")
            return shader is not null;
        foreach (var p in Effect.Properties)
            if (p.Name == property)
                return shader is not null;
        return false;
    }

    public float GetFloat(string property) => Get(property).X;

    public void SetFloat(string property, float value) => values.Set(PropertyIds.Of(property), new Vector4(value, 0, 0, 0));

    public int GetInt(string property) => (int)Get(property).X;

    public void SetInt(string property, int value) => SetFloat(property, value);

    public Color GetColor(string property)
    {
        var value = Get(property);
        return new(value.X, value.Y, value.Z, value.W);
    }

    public void SetColor(string property, Color value) => values.Set(PropertyIds.Of(property), value.ToVector());

    public Vector4 GetVector(string property) => Get(property);

    public void SetVector(string property, Vector4 value) => values.Set(PropertyIds.Of(property), value);

    public Texture? GetTexture(string property) => values.GetTexture(PropertyIds.Of(property));

    public void SetTexture(string property, Texture? value) => values.Set(PropertyIds.Of(property), value);

    public Vector2 GetTextureOffset(string property)
    {
        var place = GetPlace(property);
        return new(place.Z, place.W);
    }

    public void SetTextureOffset(string property, Vector2 value) =>
        SetPlace(property, GetPlace(property) with { Z = value.X, W = value.Y });

    public Vector2 GetTextureScale(string property)
    {
        var place = GetPlace(property);
        return new(place.X, place.Y);
    }

    public void SetTextureScale(string property, Vector2 value) => SetPlace(property, GetPlace(property) with { X = value.X, Y = value.Y });

    public bool IsKeywordOn(string keyword) => keywords.Contains(keyword);

    public void SetKeyword(string keyword, bool on)
    {
        if (on)
            keywords.Add(keyword);
        else
            keywords.Remove(keyword);
        KeywordBits = FindKeywordBits();
    }

    /// <summary>The shader's effect; without a shader, that of plain pictures.</summary>
    internal Effect Effect => (shader ?? Shader.Default).Effect;
    internal int KeywordBits { get; private set; }
    internal PropertyValues Values => values;

    Vector4 Get(string property)
    {
        if (values.TryGet(PropertyIds.Of(property), out var value))
            return value;
        foreach (var p in Effect.Properties)
            if (p.Name == property && !p.IsTexture)
                return p.Default;
        return default;
    }

    Vector4 GetPlace(string texture) => values.TryGet(PropertyIds.PlaceOf(PropertyIds.Of(texture)), out var v) ? v : new(1, 1, 0, 0);

    void SetPlace(string texture, Vector4 place) => values.Set(PropertyIds.PlaceOf(PropertyIds.Of(texture)), place);

    int FindKeywordBits()
    {
        int bits = 0;
        for (int i = 0; i < Effect.Keywords.Length; i++)
            if (keywords.Contains(Effect.Keywords[i]))
                bits |= 1 << i;
        return bits;
    }
}
