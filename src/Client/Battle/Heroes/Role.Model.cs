using kq.battlescene;
using kq.model;

namespace kq;

// The model with its controller, bones and weapons; birth and the end.
public partial class Role
{
    const int RANGED_ARMY = 2;
    const int SHORT_REACH_ARMY = 3;
    const int RELIVE_INTERVAL = 200;

    readonly Dictionary<string, Transform> bones = [];
    Transform? weapon;

    /// <summary>The model's own name, which is restored when the model goes back to the pool.</summary>
    string modelName = "";

    /// <summary>Counts the requests for a model: only the answer to the last one is put on.</summary>
    int modelRequest;

    /// <summary>The seconds until a delayed birth shows the model; null without one.</summary>
    float? birthIn;
    uint reliveTimer;

    /// <summary>The controller on the hero's model; null without a model.</summary>
    internal RoleCtrl? ctrl
    {
        get => field != null ? field : null;
        private set;
    }

    internal bool IsModelOnItsWay { get; private set; }

    /// <summary>True when the last model that the hero has asked for cannot be had.</summary>
    bool isModelMissing;

    public BindPoint? bp => ctrl?.binds;

    Transform? body
    {
        get => field != null ? field : null;
        set;
    }

    public Transform? GetBody() => body;

    /// <summary>Returns the bone of that name; the model itself for "root" and for an unknown name.</summary>
    public Transform? GetBone(string name)
    {
        if (body == null || string.Equals(name, "root", StringComparison.OrdinalIgnoreCase))
            return body;
        if (bones.Count == 0)
            CollectBones(body);
        return bones.GetValueOrDefault(name ?? "") ?? body;
    }

    /// <summary>
    /// Returns the anchor for a bind text: "1" to "7" name points of the rig, any other text a bone. The model itself stands in for a
    /// missing one.
    /// </summary>
    public Transform? showPos(string name)
    {
        if (!int.TryParse(name, out int point) || point is < 1 or > 7)
            return GetBone(name);
        return bp?.showPos(name) ?? body;
    }

    /// <summary>Returns the further weapon points for "8", and the points of their effects for "9".</summary>
    public GameObject?[]? getOtherWeapon(string name) => bp?.getOtherWeapon(name);

    /// <summary>Puts on a model and gives the former one back; null leaves the hero without a model.</summary>
    /// <param name="keepPos">The model keeps the placement that it comes with, instead of taking the hero's.</param>
    public virtual void SetBody(Transform? body, bool keepPos)
    {
        if (body == null)
        {
            birthIn = null;
            EndReliveTimer();
            walkData = null;
            motion.End();
            GiveBackModel();
            return;
        }
        if (body == this.body)
            return;
        var landed = motion.LeaveModel();
        var struck = ctrl == null ? null : blow.LeaveModel();
        if (!keepPos)
            Place(body);
        var former = ctrl;
        GiveBackModel();
        if (body.LocalScale == Vector3.Zero)
            LoggerHelper.Error("invalid model scale:" + unitInfo.unitID);
        modelName = body.Name;
        body.Name = name;
        this.body = body;
        CollectBones(body);
        BattleShaders.Apply(body.GameObject, BattleShaders.HERO);
        AddController(body.GameObject);
        if (former is not null)
            ctrl!.TakeOver(former);
        if (birthIn != null)
            body.GameObject.SetActive(false);
        ctrl!.TakeUpSkill(PENDING_SKILL_SECONDS);
        // called last, because the script may answer with the next move
        struck?.Invoke();
        landed?.Invoke();
    }

    /// <summary>Keeps a weapon until it is replaced or the hero goes.</summary>
    public void SetWeapon(Transform? weapon)
    {
        if (weapon != this.weapon)
            DisposeObj(this.weapon);
        this.weapon = weapon;
    }

    public void DisposeObj(Transform? t) => GameObjectUtil.DisposeGameObject(t?.GameObject);

    /// <summary>Puts the weapons of the hero's row onto every weapon point of its rig.</summary>
    public void LoadWeaps()
    {
        if (string.IsNullOrEmpty(cfg?.weapon) || bp is not { } rig)
            return;
        LoadWeapon(rig.weapon_left, "_l");
        LoadWeapon(rig.weapon_right, "_r");
        foreach (var point in rig.weapon_others ?? [])
            LoadWeapon(point, "_o");
    }

    /// <summary>Plays an effect where the hero will stand, and hides its model for a number of seconds.</summary>
    public void StartBorn(string? bornFx, float bornDelay)
    {
        if (!string.IsNullOrEmpty(bornFx))
            EffectManager.GetInst().CreateEffect(bornFx, null, Position, Vector3.Transform(Vector3.UnitZ, Rotation), (int)unitInfo.unitID);
        if (bornDelay <= 0)
            return;
        body?.GameObject.SetActive(false);
        birthIn = bornDelay;
    }

    /// <summary>Lets a dead hero get up by playing its idle state.</summary>
    public void ReliveEffect()
    {
        if (m_eRoleState != RoleState.DIE)
            return;
        EndReliveTimer();
        reliveTimer = TimerManager.AddTimer(0, RELIVE_INTERVAL, OnRelive);
    }

    /// <summary>Gives back model, weapons and script table. A model that is still on its way goes back when it arrives.</summary>
    public void Dispose()
    {
        modelRequest++;
        IsModelOnItsWay = false;
        blow.LeaveModel();
        SetWeapon(null);
        SetBody(null, false);
        unitInfo.ReleaseScript();
    }

    /// <summary>Asks for a role model, in place of any earlier request. The answer may come before the call returns.</summary>
    /// <param name="arrived">Gets the model, or null when it cannot be had.</param>
    /// <param name="tooLate">Called instead when the hero has gone or asked again meanwhile; the model is back in the pool then.</param>
    internal void RequestModel(string model, Action<GameObject?> arrived, Action? tooLate = null)
    {
        int request = ++modelRequest;
        IsModelOnItsWay = true;
        isModelMissing = false;
        ModelManager.GetInst().LoadRole(model, LayerConst.DEFAULT, OnLoaded);

        void OnLoaded(EngineObject? loaded, object?[]? param)
        {
            if (request != modelRequest)
            {
                GameObjectUtil.DisposeGameObject(loaded as GameObject);
                tooLate?.Invoke();
                return;
            }
            IsModelOnItsWay = false;
            isModelMissing = loaded is not GameObject;
            arrived(loaded as GameObject);
            if (isModelMissing && ctrl == null)
                blow.GiveUp();
        }
    }

    /// <summary>
    /// Loads another model and puts it on, with the hero's weapons and the looks of its buffs. Used when a transforming spell begins and
    /// ends.
    /// </summary>
    internal void ChangeModel(string modelName) => RequestModel(modelName, OnYangModelLoadOver);

    /// <summary>Gives a model that was just put on the hero's weapons, and the effects and looks of the hero's buffs.</summary>
    internal void Equip()
    {
        LoadWeaps();
        ctrl?.ShowActiveBuffs();
    }

    /// <summary>
    /// Forgets the controller and its model, keeping the placement. Also called when somebody else has given the model back.
    /// </summary>
    internal void OnControllerGone(RoleCtrl gone)
    {
        if (!ReferenceEquals(ctrl, gone))
            return;
        curPos = Position;
        curDir = Rotation;
        ctrl = null;
        body = null;
        bones.Clear();
        blow.LeaveModel();
    }

    void OnYangModelLoadOver(GameObject? model)
    {
        if (model == null || body == null)
        {
            GameObjectUtil.DisposeGameObject(model);
            return;
        }
        bool shown = body.GameObject.ActiveSelf;
        Layers.SetTree(model, body.GameObject.Layer);
        model.SetActive(true);
        SetBody(model.Transform, false);
        if (body != model.Transform)
            return; // a script that heard of the new model has changed the hero again
        Equip();
        model.SetActive(shown);
    }

    void Place(Transform model)
    {
        if (body != null)
        {
            model.SetParent(body.Parent, false);
            model.LocalPosition = body.LocalPosition;
        }
        model.LocalRotation = body?.LocalRotation ?? Ground.HomeFacing(originalDir);
        model.LocalScale = GetModelScale();
    }

    void AddController(GameObject model)
    {
        model.GetComponent<RoleCtrl>()?.OnDespawn();
        var added = ctrl = model.AddComponent<RoleCtrl>();
        added.SetParent(this);
        added.CanAttackdis = cfg?.armyType == SHORT_REACH_ARMY ? 1.5f : (cfg?.attackdistance ?? 0) - 0.2f;
        added.AttackType = cfg?.armyType == RANGED_ARMY ? RoleCtrl.FIRES_BULLET : 0;
    }

    /// <summary>Gives the model back to the pool, which ends the model's tweens and takes back its weapons and effects.</summary>
    void GiveBackModel()
    {
        var model = body;
        ctrl?.OnDespawn();
        body = null;
        bones.Clear();
        model?.Name = modelName;
        DisposeObj(model);
    }

    /// <summary>Collects the bones by name, depth first; of two bones with one name the later one counts.</summary>
    void CollectBones(Transform parent)
    {
        for (int i = 0; i < parent.ChildCount; i++)
        {
            var child = parent.GetChild(i);
            bones[child.Name] = child;
            CollectBones(child);
        }
    }

    void LoadWeapon(GameObject? point, string suffix)
    {
        if (point == null || ctrl is not { } holder)
            return;
        ModelManager.GetInst().LoadModel("weapon2/" + cfg.weapon + suffix, holder.GameObject.Layer, OnLoaded);

        void OnLoaded(EngineObject? loaded, object?[]? param)
        {
            if (loaded is not GameObject arm)
                return;
            if (!ReferenceEquals(ctrl, holder))
            {
                GameObjectUtil.DisposeGameObject(arm);
                return;
            }
            var looks = holder.roleRender; // made before the weapon is attached, or the RoleRender would collect the weapon a second time
            arm.SetActive(true);
            BattleShaders.Apply(arm, BattleShaders.HERO);
            looks.AddComponentGo(arm);
            arm.Transform.AttachTo(point.Transform);
            holder.ShowSeeThrough();
        }
    }

    /// <summary>Shows the hero, unless it has fallen before its birth: then it comes when it rises.</summary>
    void OnBorn()
    {
        isAway = isDead;
        body?.GameObject.SetActive(!isHidden && !isAway);
    }

    void OnRelive()
    {
        EndReliveTimer();
        stance.GetUp();
        ComeBack();
        ctrl?.play(eRoleAnimaState.IDLE);
    }

    void EndReliveTimer()
    {
        if (reliveTimer != 0)
            TimerManager.DelTimer(reliveTimer);
        reliveTimer = 0;
    }
}
