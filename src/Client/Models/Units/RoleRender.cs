using kq.res;

namespace kq;

/// <summary>
/// The material effects of one unit model: dissolve, hit flash, side colour, shader swaps. The effects act on the renderers' own materials,
/// which the model loses when it is given back. The owner calls <see cref="Update"/> every frame.
/// </summary>
public class RoleRender
{
    const float hurtMaxTime = 0.5f;
    const float FULL_RIM = 0.5f;

    // render queues; the battle's darkening overlay is drawn between the two
    const int BELOW_OVERLAY = 2000;
    const int ABOVE_OVERLAY = 2451;

    /// <summary>
    /// The renderers, each with the use of its pooled model: a weapon that was given back may be in somebody else's hand by now.
    /// </summary>
    readonly List<(Renderer Renderer, ModelUse Use)> rs = [];
    float burnTime;
    float burnMaxTime;
    float hurtTime;

    /// <summary>The shader that each material had before the first replacement; null while no replacement is in force.</summary>
    Dictionary<Material, Shader?>? oldShaders;

    /// <param name="hero">Named in the log when a hero's model has no material.</param>
    public RoleRender(Transform transform, cUnitConfig? hero = null)
    {
        AddComponentGo(transform.GameObject);
        if (hero != null && rs.Count > 0 && rs[0].Renderer.SharedMaterial == null)
            Log.Error("模型丢失：" + hero.name + "id:" + hero.id);
    }

    /// <summary>Lets the effects reach the active meshes of an object too, such as a weapon.</summary>
    public void AddComponentGo(GameObject go)
    {
        Renderer[] meshes = [.. go.GetComponentsInChildren<SkinnedMeshRenderer>(), .. go.GetComponentsInChildren<MeshRenderer>()];
        foreach (var mesh in meshes)
        {
            var model = mesh.GameObject.GetComponentInParent<PoolGameObject>()?.GameObject ?? go;
            rs.Add((mesh, new ModelUse(model)));
        }
    }

    /// <summary>
    /// Dissolves the model within <paramref name="maxTime"/> seconds. The model stays dissolved until <see cref="RevertShader"/>.
    /// </summary>
    public void StartBurnEffect(float maxTime)
    {
        ReplaceShader("Custom/dissolve");
        burnMaxTime = maxTime;
    }

    /// <summary>Gives all materials the named shader. An unknown name changes nothing; the look-up has logged it.</summary>
    public void ReplaceShader(string shaderName)
    {
        var shader = AssetLoader2.Instance is { } loader ? loader.FindShader(shaderName) : Shader.Find(shaderName);
        if (shader == null)
            return;
        oldShaders ??= [];
        foreach (var material in Materials)
        {
            oldShaders.TryAdd(material, material.Shader);
            material.Shader = shader;
        }
    }

    /// <summary>Takes all replacements back and ends a dissolve.</summary>
    public void RevertShader()
    {
        if (oldShaders == null)
            return;
        foreach (var material in Materials)
            if (oldShaders.TryGetValue(material, out var shader))
                material.Shader = shader;
        SetFloat("_RimLight", 0);
        SetFloat("_BurnAmount", 0);
        oldShaders = null;
        burnTime = 0;
        burnMaxTime = 0;
    }

    public void PlayHurt() => hurtTime = hurtMaxTime;

    public void SetColor(Color col)
    {
        foreach (var material in Materials)
            material.Color = col;
    }

    public void SetTeamColor(Color col)
    {
        SetFloat("_TeamColor", 1);
        foreach (var material in Materials)
            material.SetColor("_To", col);
    }

    public void DisableTeamColor() => SetFloat("_TeamColor", 0);

    public void HideRole()
    {
        foreach (var renderer in Renderers)
            renderer.GameObject.SetActive(false);
    }

    /// <summary>Draws the model below (true) or above the battle's darkening overlay.</summary>
    public void toGray(bool isTure)
    {
        foreach (var material in Materials)
            material.RenderQueue = isTure ? BELOW_OVERLAY : ABOVE_OVERLAY;
    }

    public void Update()
    {
        if (burnTime < burnMaxTime)
        {
            burnTime += Time.Delta;
            SetFloat("_BurnAmount", Math.Min(burnTime / burnMaxTime, 1));
        }
        if (hurtTime > 0)
        {
            SetFloat("_RimLight", hurtTime / hurtMaxTime * FULL_RIM);
            hurtTime -= Time.Delta;
        }
    }

    IEnumerable<Renderer> Renderers => rs.Where(IsOurs).Select(mesh => mesh.Renderer);
    IEnumerable<Material> Materials => Renderers.Select(renderer => renderer.Material).OfType<Material>();

    static bool IsOurs((Renderer Renderer, ModelUse Use) mesh) => mesh.Renderer != null && !mesh.Use.IsOver;

    /// <summary>
    /// Sets a property on all materials. A plain loop, because this runs in every frame of an effect and must not allocate.
    /// </summary>
    void SetFloat(string property, float value)
    {
        foreach (var mesh in rs)
            if (IsOurs(mesh))
                mesh.Renderer.Material?.SetFloat(property, value);
    }
}
