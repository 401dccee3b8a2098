using kq.res;

/// <summary>Makes the items of one list, from the interface pool.</summary>
sealed class ItemSource(Component list)
{
    string? path;
    string assetBundleName = "";

    /// <summary>Whether the template could not be loaded. The failure is logged once, not for every item and frame.</summary>
    bool failed;

    /// <summary>Returns an element without a parent, bound to its script; null when the template cannot be loaded.</summary>
    public GameObject? Create(string? prefab)
    {
        var item = Take(prefab);
        if (item != null)
            TemplateCopies.WakeScript(item);
        return item;
    }

    /// <summary>Returns an item like <see cref="Create"/>, but leaves its script as the template has it.</summary>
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
        var item = UIModelPool.GetInst().Spawn(assetBundleName, list) ?? TemplateCopies.LoadPooled(prefab ?? "", list);
        failed = item == null;
        if (item is { Rect: null })
        {
            Excess.Report($"the template {prefab} is a list's item and wants a rect");
            item.AddComponent(nameof(RectTransform));
        }
        return item;
    }

    /// <summary>Lets a new fill try a failed template again: the template may have been downloaded since.</summary>
    public void TryAgain() => failed = false;
}
