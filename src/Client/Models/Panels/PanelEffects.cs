namespace uiext;

/// <summary>The effects of one container, in the order of their requests.</summary>
sealed class PanelEffects
{
    readonly List<PanelEffect> items = [];

    public int Count => items.Count;

    public int CountWithUpLayer => items.Count(item => item.UpLayer is not null);

    public void Add(PanelEffect item) => items.Add(item);

    public PanelEffect? Find(Predicate<PanelEffect> wanted) => items.Find(wanted);

    /// <summary>Lists the effect and loads its object. An object that is no longer wanted on arrival goes back to the pool.</summary>
    public void Load(PanelEffect item, string prefab, int layer, Action<GameObject> arrived)
    {
        items.Add(item);
        ModelManager.GetInst().LoadModel(prefab, layer, OnAnswer);

        void OnAnswer(EngineObject? answer, object?[]? param)
        {
            if (answer is GameObject effect && item is { Status: EffectStatus.LOADING, IsOrphan: false })
            {
                arrived(effect);
                return;
            }
            GameObjectUtil.DisposeGameObject(answer as GameObject);
            Remove(item);
        }
    }

    public void Remove(PanelEffect? item)
    {
        if (item != null && items.Remove(item))
            item.Delete();
    }

    public void RemoveByInstanceId(int instanceId) => Remove(Find(item => item.Object?.InstanceId == instanceId));

    public void RemoveOrphans()
    {
        while (Find(static item => item.IsOrphan) is { } orphan)
            Remove(orphan);
    }

    public void Clear()
    {
        while (items.Count > 0)
            Remove(items[^1]);
    }
}
