using kq;
using kq.city;
using kq.res;
using kq.siege;

/// <summary>
/// A soldier of the siege or of the home city. The soldier takes the orders; its <see cref="F2SoldierCtrl"/> on the model does the work of
/// each frame. Orders that need a model do nothing while it has none.
/// </summary>
[LuaVisible]
public class F2Soldier : SiegeUnit, IAimTarget
{
    // offsets that the soldier's sorting order gets on top of its cell's order
    const int OrderAlone = 1;
    const int OrderBeforeOrBehind = 5;

    const int BaseOrderWithoutMap = 101;

    public readonly F2SurroundHelper surroundHelper;
    public readonly F2SoldierMoveHelper moveHelper;

    public RoleState m_state;

    // position, scale and rotation while the soldier has no model
    public Vector3 curPos;
    public Vector3 curScale = Vector3.One;
    public Quaternion curRotation = Quaternion.Identity;

    public F2SoldierCtrl? ctrl;

    /// <summary>The direction that the soldier faces, as a clock hour; 0 for none.</summary>
    public int dirInt;
    public F2Building? attackTarget;

    /// <summary>The building of the last <see cref="tryToGetAttackPos"/>.</summary>
    public F2Building? tempAttackTarget;
    public UIDepth? depth;

    // steps of the sorting order from cell to cell
    public int orderScaleX = 4;
    public int orderScaleY = 3;

    /// <summary>When set, the soldier is drawn before or behind this transform instead of its target.</summary>
    public Transform? orderCompareTrans;

    public F2Soldier()
    {
        surroundHelper = new F2SurroundHelper(this);
        moveHelper = new F2SoldierMoveHelper(this);
        if (CityMap is { } city)
        {
            orderScaleX = city.orderXScale;
            orderScaleY = city.orderYScale;
        }
        else if (F2Util.Map is { } siege)
        {
            orderScaleX = siege.orderXScale;
            orderScaleY = siege.orderYScale;
        }
    }

    /// <summary>The soldier's controller; null when there is no model, or the model was destroyed.</summary>
    public F2SoldierCtrl? Ctrl
    {
        get => ctrl != null ? ctrl : null;
        set => ctrl = value;
    }

    public override Transform? Body => Ctrl?.Transform;

    [LuaHidden]
    public HeroConfig? HeroCfg { get; set; }

    /// <summary><see cref="HeroCfg"/> for scripts. Row classes are generated, so the binding knows rows by their interface alone.</summary>
    [LuaVisible("HeroCfg")]
    public IConfigObj? ScriptHeroCfg
    {
        get => HeroCfg;
        set => HeroCfg = (HeroConfig?)value;
    }

    public bool isDead => m_state == RoleState.DIE;

    public Transform? orderCompare
    {
        get => orderCompareTrans;
        set => orderCompareTrans = value;
    }

    /// <summary>The world position. The script gets "SetVec" for each change made through this property.</summary>
    public Vector3 Position
    {
        get => Body?.Position ?? curPos;
        set
        {
            if (Body is { } body)
                body.Position = value;
            else
                curPos = value;
            Tell("SetVec", value.X, value.Y, value.Z);
        }
    }

    public Quaternion Rotation
    {
        get => Body?.LocalRotation ?? curRotation;
        set
        {
            if (Body is { } body)
                body.LocalRotation = value;
            else
                curRotation = value;
        }
    }

    public Vector3 Scale
    {
        get => Body?.LocalScale ?? curScale;
        set
        {
            if (Body is { } body)
                body.LocalScale = value;
            else
                curScale = value;
        }
    }

    static BuildMapManager? CityMap => BuildManager.Instance.mapManager is var map && map != null ? map : null;

    public void SetHeroConfig(int id) => HeroCfg = ConfigAsset.Instance.GetById<HeroConfig>(id) ?? HeroCfg;

    /// <summary>
    /// Returns the former model to its pool, takes this one and loads its weapons; null leaves the soldier without a model.
    /// </summary>
    public void SetBody(GameObject? obj)
    {
        if (obj != null && obj.Transform == Body)
            return;
        ReleaseBody();
        if (obj == null)
            return;
        EngineObject.Destroy(obj.GetComponent<F2SoldierTempCtrl>());
        obj.GetComponent<F2SoldierCtrl>()?.Retire();
        ctrl = obj.AddComponent<F2SoldierCtrl>();
        ctrl.parent = this;
        ctrl._isHasHP = true;
        obj.SetActive(true);
        PlayAnimation(eRoleAnimaState.IDLE);
        LoadWeapons(HeroCfg?.weapon);
        LoadWeapons(unitInfo?.weapon);
    }

    public void SetSpawnPosition(Vector2 pos)
    {
        if (Body is not { } body)
            return;
        UnitParts.MoveOnMap(body, pos);
        SetRoleOrder(); // else the ground covers the soldier until the end of its first leg
        HandOver("SetSoldierTransform", body);
    }

    public override void Dispose()
    {
        unitInfo = null;
        StopAllInvoke();
        removeAttackInfo();
        moveHelper.Stop();
        ReleaseBody();
    }

    /// <param name="eStatus">One of <see cref="eRoleAnimaState"/>.</param>
    public void PlayAnimation(int eStatus) => Ctrl?.PlayByStatus(eStatus);

    /// <summary>Stops attacking and walking, and then plays an animation state.</summary>
    public void PlaySuccAni(int eStatus)
    {
        StopAllInvoke();
        StopMove();
        PlayAnimation(eStatus);
    }

    public void UseSkill(int aniIndex)
    {
        StopAllInvoke();
        Ctrl?.PlayByStatus(eRoleAnimaState.SKILL, aniIndex);
    }

    public void SetAnimSpeed(float speed) => Ctrl?.animator?.Speed = speed;

    public void SetBuffIcon(string spriteName, bool show) => Ctrl?.SetBuffIcon(spriteName, show);

    /// <summary>
    /// Walks a straight leg of <paramref name="tm"/> seconds. From the arrival on, the script gets "UpdateMove" in every frame.
    /// </summary>
    /// <param name="moveParent">Moves the parent of the soldier's model, and with that the whole troop.</param>
    public void MoveTo(float x, float y, float tm, bool changedir, bool moveParent)
    {
        if (Ctrl is not { } view)
            return;
        view.moveTime = 0;
        view._isMoving = true;
        float z = (view.Transform.Parent ?? view.Transform).Position.Z;
        moveHelper.StartMove(0, tm, new Vector3(x, y, z), changedir, moveParent);
    }

    /// <summary>One frame of movement, <paramref name="tm"/> seconds after the order.</summary>
    public void MoveUpdate(float tm)
    {
        if (moveHelper.Update(tm) || !HasScript)
            return;
        Tell(moveHelper.moveParent ? "UpdateTroopMove" : "UpdateMove");
        SetRoleOrder();
    }

    public void StopMove()
    {
        moveHelper.Stop();
        Ctrl?.StopWalking();
    }

    /// <summary>Places the soldier at once. The script is not told of the new position, and a running leg goes on.</summary>
    public void MoveToIgnoreTime(Vector2 toPos)
    {
        if (Body is not { } body)
            return;
        UnitParts.MoveOnMap(body, toPos);
        LookAt(toPos);
    }

    /// <param name="tm">How long the pause will last.</param>
    public void OnPause(bool pause, float tm)
    {
        if (pause)
            StopAllInvoke();
        moveHelper.OnPause(pause, tm);
    }

    public void LookAt(Vector2 pos)
    {
        if (Ctrl is not { } view)
            return;
        view.F2SoldierLookAt(pos);
        if (moveHelper.moveParent && unitInfo is { isLeader: true })
            Tell("UpdateTroopUnitsLookAt");
    }

    public void LookAt(Vector3 pos) => LookAt(pos.AsVector2());

    public void SetDirInt(int value)
    {
        dirInt = value;
        Tell("SetDir", value);
    }

    /// <summary>Sets the target. A spot that the soldier holds at its former target stays booked.</summary>
    public void setAttackTarget(F2Building? building) => attackTarget = building;

    public void SetSoldierAttack(bool value)
    {
        if (value)
            Ctrl?.StopWalking();
        Ctrl?.isAttacking = value;
    }

    /// <summary>Attacks the target after <paramref name="time"/> seconds, and then at every repeat time.</summary>
    public void InvokePlayAttack(float time, float repeatTime)
    {
        Ctrl?.StopWalking();
        if (attackTarget?.Body is { } target)
            LookAt(target.Position);
        Ctrl?.InvokePlayAttack(time, repeatTime);
        SetRoleOrder();
    }

    public void StopAllInvoke() => Ctrl?.StopAllInvoke();

    public void getDamageFromObj(int objAtk)
    {
        if (Ctrl != null)
            Tell("GetDamageFromObj", objAtk);
    }

    public void SetCircleMaxAngle(int value) => surroundHelper.CIRCLE_MAX_ANGLE = value;

    public void SetCircleYScale(float value) => surroundHelper.CIRCLE_SCALE_Y = value;

    /// <summary>Takes a target, books a spot there, and tells the script where to walk.</summary>
    public void setAttackTargetAtStart(F2Building? building, int SurroundMaxSearchNum)
    {
        setAttackTarget(building);
        if (Ctrl?.GetSurroundAIPos(SurroundMaxSearchNum) is not { } spot)
            return;
        if (spot != F2SurroundHelper.NoSpot)
            Tell("SetDestAttackPos", spot.X, spot.Y);
        else
            Tell("ForceToMoveToTarget");
    }

    /// <summary>
    /// Books a spot at a building without making it the target. Without a spot the script gets some point at the building.
    /// </summary>
    public void tryToGetAttackPos(F2Building? building, int SurroundMaxSearchNum)
    {
        if (building?.Ctrl is not { } target || Ctrl is not { } view)
            return;
        tempAttackTarget = building;
        var spot = view.GetAvaSurroundPos(building);
        if (unitInfo is not { } info)
            return;
        bool isFound = spot != F2SurroundHelper.NoSpot;
        if (!isFound)
            spot = info.IsMelee ? target.RandomAPos(0, 0) : target.RandomAPos(info.attackRange, info.attackSpacing);
        if (spot == F2SurroundHelper.NoSpot)
            spot = target.Transform.Position.AsVector2();
        Tell("SetTempDestAttackPos", isFound, spot.X, spot.Y);
    }

    /// <summary>Finds an attack spot at a building. Returns (0, 0) when there is no spot.</summary>
    /// <param name="ignoreOther">Books nothing, and lets ranged soldiers share the spots above and below the building.</param>
    public Vector2 GetSurroundHelperPos(
        Vector2 myPos,
        Vector2 targetPos,
        F2BuildingCtrl target,
        float range,
        float spacing,
        int SurroundMaxSearchNum,
        bool ignoreOther
    )
    {
        var rings = new AttackRings(targetPos, range, spacing, surroundHelper.CIRCLE_SCALE_Y, SurroundMaxSearchNum);
        return surroundHelper.Search(myPos, target, rings, surroundHelper.CIRCLE_MAX_ANGLE, ignoreOther);
    }

    /// <summary>Books a spot on up to three flat rings.</summary>
    public void StartSurroundAI(Vector2 myPos, Vector2 targetPos, F2BuildingCtrl target, float range, float spacing)
    {
        var rings = new AttackRings(targetPos, range, spacing, YScale: 0.7072136f, Count: 3);
        surroundHelper.Search(myPos, target, rings, maxAngle: 50, ignoreOther: false);
    }

    /// <summary>Frees the soldier's spot at its target.</summary>
    public void removeAttackInfo() => attackTarget?.removeSurroundSoldier(this);

    /// <summary>Sets the sorting order of all the soldier's parts by its cell, and before or behind the building that it attacks.</summary>
    public void SetRoleOrder()
    {
        if (Ctrl is not { } view)
            return;
        if (depth == null)
            depth = view.GameObject.GetOrAdd<UIDepth>();
        var point = view.Transform.Position.AsVector2();
        depth.isUI = false;
        depth.order = OrderOfCellAt(point) + OrderOffset(view, point.Y);
        depth.setorder();
    }

    /// <summary>Makes a loaded model the soldier's body, on the map below <paramref name="parent"/>.</summary>
    internal void TakeModel(GameObject model, Transform? parent, string name)
    {
        UnitParts.PutOnMap(model, parent, name);
        UnitParts.RemoveLeftover(model.Transform, UnitParts.SoldierBar);
        UnitParts.RemoveLeftover(model.Transform, UnitParts.BuffIcons);
        SetBody(model);
    }

    int OrderOfCellAt(Vector2 point)
    {
        if (CityMap is { } city)
            return city.BuildingOrder + StepsTo(city.Grid.CellAt(point));
        if (F2Util.Map is { } siege)
            return siege.BuildingOrder + StepsTo(siege.Grid.CellAt(point));
        return BaseOrderWithoutMap;

        int StepsTo(Cell cell) => (cell.X * orderScaleX) + (cell.Y * orderScaleY);
    }

    int OrderOffset(F2SoldierCtrl view, float y)
    {
        var reference = orderCompareTrans;
        if (reference == null)
            reference = view.isAttacking ? attackTarget?.Body : null;
        if (reference == null)
            return OrderAlone;
        return y > reference.Position.Y ? -OrderBeforeOrBehind : OrderBeforeOrBehind;
    }

    void ReleaseBody()
    {
        if (Ctrl is { } view)
        {
            // reset the sorting order: the model and its weapons may next be used outside a map
            if (depth != null)
            {
                depth.order = 0;
                depth.setorder();
            }
            view.Retire();
            GameObjectUtil.DisposeGameObject(view.GameObject);
        }
        ctrl = null;
        depth = null;
    }

    void LoadWeapons(string? weapon)
    {
        if (string.IsNullOrEmpty(weapon) || Ctrl is not { Binds: { } rig } view)
            return;
        LoadWeapon(view, $"weapon2/{weapon}_l", rig.weapon_left, isLeft: true);
        LoadWeapon(view, $"weapon2/{weapon}_r", rig.weapon_right, isLeft: false);
    }

    void LoadWeapon(F2SoldierCtrl view, string path, GameObject? hand, bool isLeft)
    {
        if (hand != null)
            ModelManager.GetInst().LoadModel(path, view.GameObject.Layer, OnLoaded);

        void OnLoaded(EngineObject? loaded, object?[]? _)
        {
            if (loaded is not GameObject weapon)
                return;
            if (view == null || view != Ctrl || hand == null)
            {
                GameObjectUtil.DisposeGameObject(weapon);
                return;
            }
            weapon.SetActive(true);
            weapon.Transform.AttachTo(hand.Transform);
            if (isLeft)
                weapon.Transform.LocalScale = view.Transform.LocalScale;
            depth?.setorder();
            HandOver(isLeft ? "LoadWeaponLeft" : "LoadWeaponRight", weapon.Transform);
        }
    }
}
