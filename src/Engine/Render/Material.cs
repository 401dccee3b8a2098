namespace Engine;

/// <summary>A named effect of the engine.</summary>
public sealed class Shader : EngineObject
{
    internal Shader() { }
    public bool Supported => throw new NotImplementedException();
    /// <summary>Null and one log line for an unknown name.</summary>
    public static Shader? Find(string name) => throw new NotImplementedException();

    public static void SetGlobalFloat(string property, float value) => throw new NotImplementedException();
    public static void SetGlobalColor(string property, Color value) => throw new NotImplementedException();
    public static void SetGlobalVector(string property, Vector4 value) => throw new NotImplementedException();
    public static void SetGlobalTexture(string property, Texture? value) => throw new NotImplementedException();
}

/// <summary>A shader with values, shared by reference. Setting what the shader lacks is silent.</summary>
public sealed class Material : EngineObject
{
    public Material(Shader? shader) => throw new NotImplementedException();
    public Shader? Shader { get; set; }
    public int RenderQueue { get; set; }
    public Texture? MainTexture { get => GetTexture("_MainTex"); set => SetTexture("_MainTex", value); }
    public Color Color { get => GetColor("_Color"); set => SetColor("_Color", value); }
    /// <summary>Named "… (Instance)".</summary>
    public Material Clone() => throw new NotImplementedException();
    public void CopyFrom(Material other) => throw new NotImplementedException();
    public bool Has(string property) => throw new NotImplementedException();
    public float GetFloat(string property) => throw new NotImplementedException();
    public void SetFloat(string property, float value) => throw new NotImplementedException();
    public int GetInt(string property) => throw new NotImplementedException();
    public void SetInt(string property, int value) => throw new NotImplementedException();
    public Color GetColor(string property) => throw new NotImplementedException();
    public void SetColor(string property, Color value) => throw new NotImplementedException();
    public Vector4 GetVector(string property) => throw new NotImplementedException();
    public void SetVector(string property, Vector4 value) => throw new NotImplementedException();
    public Texture? GetTexture(string property) => throw new NotImplementedException();
    public void SetTexture(string property, Texture? value) => throw new NotImplementedException();
    public Vector2 GetTextureOffset(string property) => throw new NotImplementedException();
    public void SetTextureOffset(string property, Vector2 value) => throw new NotImplementedException();
    public Vector2 GetTextureScale(string property) => throw new NotImplementedException();
    public void SetTextureScale(string property, Vector2 value) => throw new NotImplementedException();
    public bool IsKeywordOn(string keyword) => throw new NotImplementedException();
    public void SetKeyword(string keyword, bool on) => throw new NotImplementedException();
}
