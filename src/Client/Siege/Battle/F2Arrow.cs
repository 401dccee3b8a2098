/// <summary>
/// Flies its object along an arc in the plane of the map, pointing where it goes. On arrival the object is given back, and then the hit is
/// reported. A pooled object keeps this component from shot to shot.
/// </summary>
[LuaVisible]
public class F2Arrow : Component
{
    enum Shooter
    {
        Soldier = 1,
        Building = 2,
        PlayerSkill = 3,
    }

    /// <summary>What the arrival reports, and to whom.</summary>
    readonly record struct Hit(Shooter Shooter, int SkillGid)
    {
        public F2Building? Building { get; init; }
        public int Atk { get; init; }
        public string? ArriveEffect { get; init; }
        public string? OtherInfo { get; init; }
        public int RandomIndex { get; init; }
    }

    /// <summary>Degrees added to the projectile's rotation: 0 for a picture that points up, -90 for one that points left.</summary>
    [Authored]
    public float CorrectBuildingBulletAngle = -90;

    /// <summary>The height of the arc above the straight line, at half way.</summary>
    [Authored]
    public float _height = 0.1f;

    /// <summary>Whether the flight's points are in the space of the parent instead of the world.</summary>
    [Authored]
    public bool isLocalPos;

    Vector3 start;
    Vector3 end;
    Vector3 angles;
    bool isFlying;

    // the duration of the whole flight and the time flown, in seconds
    float duration;
    float flown;

    Hit hit;
    LuaFunctionRef? luaCallback;

    Vector3 Position
    {
        get => isLocalPos ? Transform.LocalPosition : Transform.Position;
        set
        {
            if (isLocalPos)
                Transform.LocalPosition = value;
            else
                Transform.Position = value;
        }
    }

    /// <summary>Starts a soldier's shot. The building is told of the hit.</summary>
    /// <param name="speed">The speed in units per second along the straight line.</param>
    public void shoot(
        Vector3 start,
        Vector3 end,
        F2Building? target,
        int atk,
        float speed,
        float height,
        string? arriveEffName,
        int actionId,
        string? otherInfo
    )
    {
        hit = new Hit(Shooter.Soldier, actionId)
        {
            Building = target,
            Atk = atk,
            ArriveEffect = arriveEffName,
            OtherInfo = otherInfo,
        };
        Launch(start, end, speed, height, null);
    }

    /// <summary>Starts a building's shot, which flies to the end point wherever the soldier goes. The callback gets the skill id.</summary>
    public void shoot(Vector3 start, Vector3 end, F2Soldier? target, float speed, float height, int skillGid, LuaFunctionRef? luaCallback)
    {
        hit = new Hit(Shooter.Building, skillGid);
        Launch(start, end, speed, height, luaCallback);
    }

    /// <summary>Starts a shot at a point. The callback gets the skill id and the index.</summary>
    public void shoot(Vector3 start, Vector3 end, float speed, float height, int skillGid, LuaFunctionRef? luaCallback, int randomIndex)
    {
        hit = new Hit(Shooter.PlayerSkill, skillGid) { RandomIndex = randomIndex };
        Launch(start, end, speed, height, luaCallback);
    }

    /// <summary>Advances the flight by this frame's time.</summary>
    public void updateArrow()
    {
        if (!isFlying)
            return;
        flown += Time.Delta;
        float part = flown < duration ? flown / duration : 1;
        var next = Vector2.Lerp(start.AsVector2(), end.AsVector2(), part);
        next.Y += 4 * _height * part * (1 - part);
        LookAt(next);
        Position = new Vector3(next, start.Z);
        if (part == 1)
            arrive();
    }

    public void arrive()
    {
        if (!isFlying)
            return;
        // copy the shot's values before the callback, in which the script may fire this object again
        var landed = hit;
        var point = end.AsVector2();
        using var callback = luaCallback;
        luaCallback = null;
        Abort();
        if (landed.Shooter == Shooter.Soldier)
            landed.Building?.getDamageFromObj(landed.Atk, point, landed.ArriveEffect, landed.SkillGid, landed.OtherInfo);
        else if (landed.Shooter == Shooter.Building)
            callback?.Invoke(landed.SkillGid);
        else
            callback?.Invoke(landed.SkillGid, landed.RandomIndex);
    }

    [Callable, LuaHidden]
    public void OnDespawn() => ForgetShot();

    /// <summary>Gives the object back without reporting a hit.</summary>
    internal void Abort()
    {
        ForgetShot();
        GameObjectUtil.DisposeGameObject(GameObject);
    }

    protected override void OnCreated() => GetComponentInChildren<TrailRenderer>()?.Clear();

    protected override void OnUpdate() => updateArrow();

    protected override void OnDestroyed() => ForgetShot();

    void Launch(Vector3 start, Vector3 end, float speed, float height, LuaFunctionRef? callback)
    {
        Held.Replace(ref luaCallback, callback);
        this.start = start;
        this.end = end;
        _height = height;
        duration = speed > 0 ? Vector2.Distance(start.AsVector2(), end.AsVector2()) / speed : 0;
        flown = 0;
        angles = Transform.EulerAngles;
        Position = start;
        LookAt(end.AsVector2());
        isFlying = true;
        GameObject.SetActive(true);
    }

    void LookAt(Vector2 point)
    {
        var way = point - Position.AsVector2();
        if (way == Vector2.Zero)
            return;
        float fromUp = float.RadiansToDegrees(MathF.Atan2(-way.X, way.Y));
        Transform.EulerAngles = angles with { Z = fromUp + CorrectBuildingBulletAngle };
    }

    void ForgetShot()
    {
        isFlying = false;
        hit = default;
        Held.Replace(ref luaCallback, null);
    }
}
