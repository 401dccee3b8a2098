using kq.res;

/// <summary>Makes the items of one list, from the interface pool.</summary>
sealed class ItemSource
{
    string? path;
    string assetBundleName = "";

    /// <summary>The template could not be loaded. That is logged once, not for every item and frame.</summary>
    bool failed;

    /// <summary>An item without a parent, bound to its script; null when the template cannot be loaded.</summary>
    public GameObject? Create(string? prefab)
    {
        var item = Take(prefab);
        if (item != null)
            TemplateCopies.WakeScript(item);
        return item;
    }

    /// <summary>The same, with its script left as the template has it.</summary>
    public GameObject? Take(string? prefab)
    {
        if (prefab != path)
        {
            path = prefab;
            assetBundleName = TemplatePath.Bundle(prefab ?? "");
            failed = false;
        }
        if (failed)
            return null;
        var item = UIModelPool.GetInst().Spawn(assetBundleName) ?? TemplateCopies.LoadPooled(prefab ?? "");
        failed = item == null;
        return item;
    }

    /// <summary>A new fill tries a failed template again: it may have been downloaded since.</summary>
    public void TryAgain() => failed = false;
}
