namespace kq.res;

/// <summary>Shaders and shared textures by name.</summary>
public sealed partial class AssetLoader2
{
    readonly Dictionary<string, Shader> shaders = [];
    readonly Dictionary<string, Texture> commonTexs = [];

    /// <summary>Preloads a bundle of shaders, which must hold the two shaders that interface elements are drawn with.</summary>
    public void InitShaders(string assetbundle)
    {
        if (uiLoader?.PreloadSync(assetbundle) is not { } bundle)
        {
            LoggerHelper.Error("load shader failed:" + assetbundle);
            return;
        }
        foreach (var shader in bundle.LoadAll<Shader>())
        {
            shaders[shader.Name] = shader;
            LoggerHelper.Debug($"preload shader:{shader.Name},isssupport:{shader.Supported}");
        }
        // a check is enough: the engine has one shader of each name, so the default interface materials already use these two
        foreach (string needed in new[] { "UI/DefaultETC1", "UI/Default" })
            if (!shaders.ContainsKey(needed))
                throw new KeyNotFoundException(assetbundle + " lacks the shader " + needed);
    }

    /// <summary>Loads a shared texture and makes it global: every material whose shader has a texture of that name sees it.</summary>
    public void InitDefaultTexture(string assetbundle)
    {
        string name = assetbundle.ToLowerInvariant();
        if (LoadAssetSync("commontexture/" + name + ".vaskel", assetbundle, typeof(Texture)) is not Texture texture)
        {
            LoggerHelper.Warning("assetbundle is load failed :texture/" + name + ".vaskel");
            return;
        }
        LoggerHelper.Debug($"assetbundle is load success :texture/{name}.vaskel");
        commonTexs[texture.Name] = texture;
        Shader.SetGlobalTexture(texture.Name, texture);
    }

    public Shader? FindShader(string shadername) => shaders.GetValueOrDefault(shadername) ?? Shader.Find(shadername);

    public bool CheckShader(string shadername) => FindShader(shadername) != null;

    public void replaceMaterial(Material? m)
    {
        if (m == null || m.Shader == null)
            return;
        string name = m.Shader.Name;
        SetShader(m, name == "UI/Default" ? "UI/Custom/Default" : name);
    }

    /// <summary>
    /// Gives a material the shader <paramref name="dest"/> if it has <paramref name="src"/>. An empty <paramref name="src"/> replaces any
    /// shader.
    /// </summary>
    public void replaceMaterial(Material? m, string? src, string dest)
    {
        if (m == null || m.Shader == null)
            return;
        if (string.IsNullOrEmpty(src) || src == m.Shader.Name)
            SetShader(m, dest);
    }

    public void ReplaceShader(GameObject go, string? orig, string dest)
    {
        foreach (var renderer in go.GetComponentsInChildren<Renderer>(true))
            ReplaceShader(renderer, orig, dest);
    }

    public void ReplaceShaderGo(GameObject go, string? orig, string dest)
    {
        if (go.GetComponent<Renderer>() is { } renderer)
            ReplaceShader(renderer, orig, dest);
    }

    // these methods are kept for scripts and do nothing: no shader needs replacing on this platform
    public void ReplaceShader(GameObject? go) { }

    public void ReplaceUIShader(GameObject? go) { }

    public void ReplaceSceneShader() { }

    public void ForceUnload() { }

    void ReplaceShader(Renderer renderer, string? orig, string dest)
    {
        foreach (var material in renderer.SharedMaterials)
            replaceMaterial(material, orig, dest);
        replaceMaterial(renderer.SharedMaterial, orig, dest);
    }

    void SetShader(Material m, string name)
    {
        if (FindShader(name) is { } shader && shader != m.Shader)
            m.Shader = shader;
    }
}
