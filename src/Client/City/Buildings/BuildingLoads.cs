namespace kq.city;

/// <summary>
/// The models of buildings that are on their way. One that is cancelled meanwhile goes straight back to its pool, and nobody hears of
/// it. Main thread.
/// </summary>
sealed class BuildingLoads
{
    const string Folder = "fight2/";

    /// <summary>In the order in which they were asked for.</summary>
    readonly List<Load> pending = [];

    /// <summary>The model may arrive before this returns.</summary>
    public void Start(string resName, int layer, Load load)
    {
        pending.Add(load);
        ModelManager.GetInst().LoadModel(Folder + resName, resName, layer, (model, _) => Arrive(load, model as GameObject));
    }

    /// <summary>Returns whether there was any to cancel.</summary>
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
        /// <summary>For a building on the map.</summary>
        public BuildBuilding? Record { get; init; }

        /// <summary>For a preview.</summary>
        public Transform? PreviewRoot { get; init; }

        /// <summary>Asked on arrival: whether there still is a place for the model.</summary>
        public required Func<bool> Accepts { get; init; }
        public required Action<GameObject> Show { get; init; }
    }
}
