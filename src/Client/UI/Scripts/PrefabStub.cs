using kq.res;

namespace uiext;

/// <summary>Stands in for another template, whose copy becomes its only child: panels are put together from shared parts.</summary>
[LuaVisible("PrefabStub")]
public sealed class PrefabStub : Component
{
    [Authored]
    public string prefab = "";

    /// <summary>Whether the stub wakes the copy's script when the copy's own template does not.</summary>
    [Authored]
    public bool instantiate;

    /// <summary>The templates that stubs are loading now, each for a stub in the one before it.</summary>
    static readonly List<string> loading = [];

    public void InstantiateTemplate()
    {
        if (Transform.ChildCount > 0)
            return;
        if (loading.Contains(prefab) || LiesInItsTemplate())
        {
            Excess.Report($"the template {prefab} holds a {nameof(PrefabStub)} of itself");
            return;
        }
        loading.Add(prefab);
        try
        {
            Fill();
        }
        finally
        {
            loading.Remove(prefab);
        }
    }

    // runs again when a pool brings the panel back: the copy has returned to its own pool meanwhile
    protected override void OnEnabled() => InstantiateTemplate();

    /// <summary>Whether a stub above stands for the same template.</summary>
    bool LiesInItsTemplate()
    {
        for (var above = Transform.Parent; above is not null; above = above.Parent)
            if (above.GameObject.GetComponent<PrefabStub>()?.prefab == prefab)
                return true;
        return false;
    }

    void Fill()
    {
        string name = TemplatePath.Last(prefab);
        if (UIModelPool.GetInst().LoadUI(TemplatePath.Bundle(prefab), name) is not { } copy)
        {
            LoggerHelper.Error("failed to load prefab:" + prefab, true);
            return;
        }
        copy.Transform.SetParent(Transform, false);
        copy.Name = name.ToLowerInvariant();
        if (name != "title" && copy.Rect is { } part && GameObject.Rect is { } place)
            part.SizeDelta = place.SizeDelta;
        if (instantiate)
            TemplateCopies.WakeScript(copy);
    }
}
