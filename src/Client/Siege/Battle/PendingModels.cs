using kq.res;

namespace kq.siege;

/// <summary>
/// The models that a battle is waiting for. A load cannot be stopped, so a cancelled request lets go of what it holds at once, and gives
/// its model back whenever that comes. Main thread.
/// </summary>
sealed class PendingModels
{
    readonly HashSet<Request> waiting = [];

    /// <summary>Returns the callback for the load of a unit's model. The unit is disposed when the load fails or is cancelled.</summary>
    /// <param name="failure">The error line for a model that cannot be had.</param>
    public LoadAssetCallback Expect(SiegeUnit unit, string failure, Action<GameObject> arrive) =>
        Add(new Request(unit.ID, unit.Dispose, failure), arrive);

    /// <summary>
    /// Returns the callback for the load of any other model. The script function is released when the load fails or is cancelled.
    /// </summary>
    public LoadAssetCallback Expect(LuaFunctionRef? function, Action<GameObject> arrive) =>
        Add(new Request(null, () => function?.Dispose(), null), arrive);

    /// <summary>
    /// Stops tracking a unit's request, so that cancelling no longer disposes the unit: it has an owner now, though its set-up goes on.
    /// </summary>
    public void Settle(int gid) => waiting.RemoveWhere(request => request.Gid == gid);

    public void Cancel(int gid) => Cancel(waiting.Where(request => request.Gid == gid));

    public void CancelAll() => Cancel(waiting);

    void Cancel(IEnumerable<Request> requests)
    {
        foreach (var request in requests.ToArray())
        {
            waiting.Remove(request);
            request.Drop();
        }
    }

    LoadAssetCallback Add(Request request, Action<GameObject> arrive)
    {
        waiting.Add(request);
        return (loaded, _) => Answer(request, loaded as GameObject, arrive);
    }

    void Answer(Request request, GameObject? model, Action<GameObject> arrive)
    {
        if (!waiting.Contains(request))
        {
            GameObjectUtil.DisposeGameObject(model);
            return;
        }
        // the request counts as waiting during the set-up too, in which the unit's script may remove the unit
        try
        {
            if (model != null)
                arrive(model);
            else
                request.Fail();
        }
        finally
        {
            waiting.Remove(request);
        }
    }

    sealed class Request(int? gid, Action drop, string? failure)
    {
        public int? Gid => gid;

        public void Drop() => drop();

        public void Fail()
        {
            if (failure != null)
                LoggerHelper.Error(failure);
            drop();
        }
    }
}
