using kq;
using kq.city;
using kq.siege;

/// <summary>A building of the besieged city. Orders that need its model do nothing while it has none.</summary>
[LuaVisible]
public class F2Building : SiegeUnit
{
    internal const float DefaultSurroundRange = 2;

    public F2BuildingCtrl? ctrl;

    /// <summary>The model that the building was given. The controller may sit on an object of the map instead.</summary>
    public Transform? body;
    public F2BindPoint? bind;

    /// <summary>The building's controller; null when there is none, or its object was destroyed.</summary>
    public F2BuildingCtrl? Ctrl
    {
        get => ctrl != null ? ctrl : null;
        set => ctrl = value;
    }

    public override Transform? Body => Ctrl?.Transform;

    public F2BindPoint? BindPoint => bind != null ? bind : null;

    /// <summary>The distance that attackers keep from the building.</summary>
    public float surroundRange => unitInfo is { surroundRange: not 0 and var range } ? range : DefaultSurroundRange;

    /// <summary>Returns the former model to its pool and takes this one; null leaves the building without a model.</summary>
    public void SetBody(GameObject? obj)
    {
        if (obj != null && obj.Transform == body)
            return;
        GameObjectUtil.DisposeGameObject(LeaveBody());
        if (obj == null)
            return;
        body = obj.Transform;
        obj.GetComponent<F2BuildingCtrl>()?.Retire();
        var view = obj.AddComponent<F2BuildingCtrl>();
        view.SetParent(this);
        obj.SetActive(true);
        view.PlayByStatus(eRoleAnimaState.IDLE);
        bind = obj.GetComponent<F2BindPoint>();
        body.Find("main")?.GameObject.GetComponent<F2Animation>()?.CheckMono(true);
        if (unitInfo?.lua is { } table && BuildingRecallManager.Instance is { } queue)
        {
            queue.SetCheck = true;
            queue.SetRecallItem(id, "SetTransform", table, body);
        }
    }

    /// <summary>Ends the building. The model is destroyed instead of pooled, because scripts change it at will.</summary>
    public override void Dispose()
    {
        // a building without a model has queued nothing: an entry with this id would belong to another building
        if (body != null)
            BuildingRecallManager.Instance?.ClearByIndex(id);
        unitInfo = null;
        EngineObject.Destroy(Ctrl?.GameObject);
        EngineObject.Destroy(LeaveBody());
    }

    public void setAttackTarget(F2Soldier? soldier) => Ctrl?.attackTarget = soldier;

    /// <summary>Attacks the target after <paramref name="time"/> seconds, and repeats the attack when the repeat time is above 0.</summary>
    public void InvokePlayAttack(float time, float repeatTime) =>
        Turret.ScheduleAttacks(Ctrl, nameof(F2BuildingCtrl.PlayAttack), time, repeatTime);

    public void StopAllInvoke() => Ctrl?.StopAllInvoke();

    public void OnPause(bool pause)
    {
        if (pause)
            StopAllInvoke();
    }

    public void PlayF2Ani(string name, string index, bool isLoop = false, bool isYoYo = false, int forceFrameRate = 0) =>
        Ctrl?.PlayF2Ani(name, index, isLoop, isYoYo, forceFrameRate);

    /// <summary>Tells the script that a soldier's projectile has arrived.</summary>
    public void getDamageFromObj(int objAtk, Vector2 endPoint, string? arriveEffName, int actionId, string? otherInfo)
    {
        if (Ctrl == null || !Begin("GetDamageFromObj", out var call))
            return;
        call.Add(objAtk);
        call.Add(endPoint);
        call.Add(arriveEffName);
        call.Add(actionId);
        call.Add(otherInfo);
        call.Run();
    }

    /// <summary>Moves the building; its depth and its scale stay.</summary>
    public void upsetTransform(Vector2 position, object? scale = null)
    {
        if (Body is { } view)
            UnitParts.MoveOnMap(view, position);
    }

    public void removeSurroundSoldier(F2Soldier soldier) => Ctrl?.removeSurroundSoldier(soldier);

    public void removeSurroundSoldierByGid(int gid, int len) => Ctrl?.removeSurroundSoldierByGid(gid, len);

    public void clearSurroundSoldiers() => Ctrl?.clearSurroundSoldiers();

    /// <summary>Returns the position where a projectile strikes: one of the model's points of impact, at random.</summary>
    internal Vector3 RandomEnd() => (BindPoint?.getHits() is { Length: > 0 } hits ? hits[Rng.Range(0, hits.Length)] : Body!).Position;

    /// <summary>Detaches the model from the building and returns it.</summary>
    GameObject? LeaveBody()
    {
        var model = body?.GameObject;
        Ctrl?.Retire();
        ctrl = null;
        body = null;
        bind = null;
        return model;
    }
}
