namespace kq.city;

/// <summary>
/// The pending loads of building models. The model of a cancelled load goes straight back to its pool, without a callback. Main thread.
/// </summary>
sealed class BuildingLoads
{
    const string Folder = "fight2/";

    /// <summary>The pending loads, oldest first.</summary>
    readonly List<Load> pending = [];

    /// <summary>Starts a load. The model may arrive before this method returns.</summary>
    public void Start(string resName, int layer, Load load)
    {
        pending.Add(load);
        ModelManager.GetInst().LoadModel(Folder + resName, resName, layer, (model, _) => Arrive(load, model as GameObject));
    }

    /// <summary>Cancels the matching loads, and returns whether there were any.</summary>
    public bool Cancel(Predicate<Load> match) => pending.RemoveAll(match) > 0;

    void Arrive(Load load, GameObject? model)
    {
        int position = pending.IndexOf(load);
        if (position >= 0)
            pending.RemoveAt(position);
        bool isAwaited = position >= 0;
        if (isAwaited && model == null)
            LoggerHelper.Error("load role error : prefab can't loaded");
        if (!isAwaited || model == null || !load.Accepts())
        {
            GameObjectUtil.DisposeGameObject(model);
            load.Record?.Lua?.Dispose();
            return;
        }
        // an earlier view of the same building must not replace this one when it comes late
        if (load.Record is { ID: not 0 })
            for (int i = position - 1; i >= 0; i--)
                if (pending[i].Record?.ID == load.Record.ID)
                    pending.RemoveAt(i);
        load.Show(model);
    }

    public sealed class Load
    {
        /// <summary>The building on the map that the model is for; null for other loads.</summary>
        public BuildBuilding? Record { get; init; }

        /// <summary>The marker that the model is a preview on; null for other loads.</summary>
        public Transform? PreviewRoot { get; init; }

        /// <summary>Asked on arrival: whether there still is a place for the model.</summary>
        public required Func<bool> Accepts { get; init; }
        public required Action<GameObject> Show { get; init; }
    }
}
