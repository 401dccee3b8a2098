using System.Globalization;
using kq.city;

// Projectiles. Each is aimed when its model has arrived; one that then has nothing to fly from or to is given back.
public partial class F2BattleManager
{
    /// <summary>The token in the extra text of a soldier's shot that is followed by x and y of the shot's start.</summary>
    const string StartToken = "attackPos";

    /// <summary>The value that each projectile gets as its <see cref="F2Arrow.CorrectBuildingBulletAngle"/>.</summary>
    [Authored]
    public float CorrectBuildingBulletAngle = -90;

    private protected virtual int BulletOrder => Map?.BulletOrder ?? 0;

    float ShotDepth => OtherRoot != null ? OtherRoot.Position.Z : 0;

    /// <summary>A soldier shoots at a building, whose script gets "GetDamageFromObj".</summary>
    /// <param name="EffectPath">The bundle of a trail, if any.</param>
    public void AddArrowTakeDamage(
        string path,
        int soldierGid,
        int buildingGid,
        int damage,
        float speed,
        float height,
        string? arriveEffName,
        int actionId,
        string? otherInfo,
        string? EffectPath
    )
    {
        var soldier = getSoldier(soldierGid);
        var target = getBuilding(buildingGid);
        Fire(path, null, EffectPath, Shoot);

        bool Shoot(F2Arrow arrow)
        {
            if (soldier?.Body is not { } body || target?.Body == null)
                return false;
            arrow.Transform.LocalScale = soldier.Scale;
            var start = new Vector3(StartNamedIn(otherInfo) ?? body.Position.AsVector2(), ShotDepth);
            arrow.shoot(
                start,
                target.RandomEnd() with
                {
                    Z = ShotDepth,
                },
                target,
                damage,
                speed,
                height,
                arriveEffName,
                actionId,
                otherInfo
            );
            return true;
        }
    }

    /// <summary>A building shoots at a soldier; the callback gets the skill id.</summary>
    public virtual void AddArrowTakeDamage2(
        string path,
        int buildingGid,
        int soldierGid,
        float speed,
        float height,
        int skillGid,
        LuaFunctionRef? callback,
        string? EffectPath
    )
    {
        var shot = new BuildingShot(path, speed, height, skillGid, callback, EffectPath);
        if (TargetSoldier(soldierGid) is { } soldier)
            CreateMultiArrow(shot, buildingGid, soldier, null);
        else
            callback?.Dispose();
    }

    /// <summary>A building shoots at a cell. Nothing flies to the cell (0, 0), or without a callback.</summary>
    public virtual void AddArrowTakeDamage2(
        string path,
        int buildingGid,
        Vector2 grid,
        float speed,
        float height,
        int skillGid,
        LuaFunctionRef? callback,
        string? EffectPath
    )
    {
        Vector2? point = grid != Vector2.Zero && callback != null ? ShotGrid.CentreOf((int)grid.X, (int)grid.Y) : null;
        CreateMultiArrow(new BuildingShot(path, speed, height, skillGid, callback, EffectPath), buildingGid, null, point);
    }

    /// <summary>A skill of the player shoots from point to point; the callback gets the skill id and the index.</summary>
    public void AddArrowTakeDamage4(
        string path,
        Vector3 startWorldPos,
        Vector3 endWorldPos,
        float speed,
        float height,
        int skillGid,
        LuaFunctionRef? callback,
        string? EffectPath,
        int randomIndex
    )
    {
        Fire(path, callback, EffectPath, Shoot);

        bool Shoot(F2Arrow arrow)
        {
            arrow.shoot(startWorldPos, endWorldPos with { Z = 0 }, speed, height, skillGid, callback, randomIndex);
            return true;
        }
    }

    /// <summary>Hangs a trail on a projectile, unless that has landed by the time the trail arrives.</summary>
    public void AddArrowEffect(GameObject projectile, string path)
    {
        var use = new ModelUse(projectile);
        ModelManager.GetInst().LoadModel(path, Layers.SlgMap, (loaded, _) => Attach(loaded as GameObject));

        void Attach(GameObject? trail)
        {
            if (trail == null || use.IsOver)
            {
                GameObjectUtil.DisposeGameObject(trail);
                return;
            }
            trail.Transform.AttachTo(projectile.Transform);
            projectile.GetComponent<UIDepth>()?.setorder();
            // else a streak would lead here from where the trail was last used
            trail.GetComponentInChildren<TrailRenderer>()?.Clear();
        }
    }

    /// <summary>The grid whose cells buildings shoot at.</summary>
    private protected virtual DiamondGrid ShotGrid => Grid;

    private protected virtual F2Soldier? TargetSoldier(int gid) => getSoldier(gid);

    /// <summary>
    /// Returns a function that gives the start of a building's shots, or null once the building has no model. Returns null for an unknown
    /// building.
    /// </summary>
    private protected virtual Func<Vector3?>? AttackPointOf(int gid) =>
        getBuilding(gid) is { } building ? () => building.Ctrl?.getAttackPoint() : null;

    static Vector2? StartNamedIn(string? otherInfo)
    {
        Vector2? start = null;
        string[] tokens = otherInfo?.Split(',') ?? [];
        for (int i = 0; i + 2 < tokens.Length; i++)
            if (tokens[i] == StartToken && NumberIn(tokens[i + 1]) is { } x && NumberIn(tokens[i + 2]) is { } y)
                start = new Vector2(x, y);
        return start;

        static float? NumberIn(string token) => float.TryParse(token, CultureInfo.InvariantCulture, out float number) ? number : null;
    }

    void CreateMultiArrow(BuildingShot shot, int buildingGid, F2Soldier? soldier, Vector2? point)
    {
        var attackPoint = AttackPointOf(buildingGid);
        if (attackPoint != null)
            Fire(shot.Path, shot.Callback, shot.TrailPath, Shoot);
        else
            shot.Callback?.Dispose();

        bool Shoot(F2Arrow arrow)
        {
            if (attackPoint() is not { } start || (soldier?.Body?.Position.AsVector2() ?? point) is not { } end)
                return false;
            KeepInOrder(arrow.GameObject);
            arrow.shoot(
                start with
                {
                    Z = ShotDepth,
                },
                new Vector3(end, ShotDepth),
                soldier,
                shot.Speed,
                shot.Height,
                shot.SkillGid,
                shot.Callback
            );
            return true;
        }
    }

    /// <summary>Sets a projectile's sorting order. A <see cref="UIDepth"/> that the template brings keeps its own order.</summary>
    void KeepInOrder(GameObject projectile)
    {
        if (projectile.GetComponent<UIDepth>() is not { } depth)
        {
            depth = projectile.AddComponent<UIDepth>();
            depth.isUI = false;
            depth.order = BulletOrder;
        }
        depth.setorder();
    }

    /// <param name="shoot">Returns whether it has launched the projectile.</param>
    void Fire(string path, LuaFunctionRef? callback, string? trailPath, Func<F2Arrow, bool> shoot)
    {
        ModelManager.GetInst().LoadModel(path, Layers.SlgMap, otherLoads.Expect(callback, Launch));

        void Launch(GameObject projectile)
        {
            projectile.Transform.AttachTo(OtherRoot);
            var arrow = projectile.GetOrAdd<F2Arrow>();
            arrow.CorrectBuildingBulletAngle = CorrectBuildingBulletAngle;
            if (!shoot(arrow))
            {
                callback?.Dispose();
                arrow.Abort();
                return;
            }
            projectile.GetComponent<SpriteRenderer>()?.SortingOrder = BulletOrder;
            if (!string.IsNullOrEmpty(trailPath))
                AddArrowEffect(projectile, trailPath);
        }
    }

    void AbortShots()
    {
        if (OtherRoot != null)
            foreach (var arrow in OtherRoot.GameObject.GetComponentsInChildren<F2Arrow>(includeInactive: true))
                arrow.Abort();
    }

    readonly record struct BuildingShot(string Path, float Speed, float Height, int SkillGid, LuaFunctionRef? Callback, string? TrailPath);
}
