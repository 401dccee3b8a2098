using kq.res;

namespace uiext;

/// <summary>
/// Stands in for another template, whose copy becomes its only child: panels are put together from shared parts. The copy is always a new one,
/// and stays for good: the script of the panel or row around it is bound to just this copy.
/// </summary>
[LuaVisible("PrefabStub")]
public sealed class PrefabStub : Component
{
    /// <summary>How many copies of one template may lie in each other, as in a tree whose entries show their children in a stub.</summary>
    const int MOST_NESTED = 16;

    [Authored]
    public string prefab = "";

    /// <summary>Whether the stub wakes the copy's script when the copy's own template does not.</summary>
    [Authored]
    public bool instantiate;

    /// <summary>The templates that stubs are loading now, each for a stub in the one before it.</summary>
    static readonly List<string> loading = [];

    /// <summary>Whether the stub's own template shows it from the start, so that it would hold copies without end.</summary>
    bool isEndless;

    public void InstantiateTemplate()
    {
        if (Transform.ChildCount > 0)
            return;
        if (IsInOwnCopy || CopiesAround() >= MOST_NESTED)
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

    /// <summary>
    /// Fills the stub whenever it is shown: a template that was missing may have been downloaded since. An endless stub stays empty, or each
    /// showing would add a copy.
    /// </summary>
    protected override void OnEnabled()
    {
        bool first = !isEndless;
        isEndless |= IsInOwnCopy;
        if (first)
            InstantiateTemplate();
    }

    /// <summary>Whether the stub lies in a copy of its template that is still being made: no data can have asked for another one yet.</summary>
    bool IsInOwnCopy => loading.Contains(prefab);

    int CopiesAround()
    {
        int copies = 0;
        for (var above = Transform.Parent; above is not null; above = above.Parent)
            if (above.GameObject.GetComponent<PrefabStub>()?.prefab == prefab)
                copies++;
        return copies;
    }

    void Fill()
    {
        string name = TemplatePath.Last(prefab);
        if (UIModelPool.GetInst().LoadUI(TemplatePath.Bundle(prefab), name, this) is not { } copy)
        {
            LoggerHelper.Error("failed to load prefab:" + prefab, true);
            return;
        }
        copy.GetComponent<PoolGameObject>()!.isPart = true;
        copy.Transform.SetParent(Transform, false);
        copy.Name = name.ToLowerInvariant();
        if (name != "title" && copy.Rect is { } part && GameObject.Rect is { } place)
            part.SizeDelta = place.SizeDelta;
        if (instantiate)
            TemplateCopies.WakeScript(copy);
    }
}
