using kq;
using kq.evt;

/// <summary>
/// Owns the effects of the 3D scenes. An effect is a row of the effect table; its handle is there at once, 0 when no effect was made, and
/// is never used again. Effects are removed only in <see cref="Update"/>, and each removal is announced as "battle.effect.remove". Times
/// are seconds; a life time of 0 or less stands for that of the row. Main thread only.
/// </summary>
public class EffectManager
{
    public const int INVALID_EFFECT_ID = 0;

    static readonly EffectManager instance = new();

    readonly Dictionary<int, EffectItem> byHandle = [];

    /// <summary>The live effects, the oldest first. Callbacks append to the list while it is iterated.</summary>
    readonly List<EffectItem> effects = [];
    readonly List<int> toRemove = [];
    readonly HashSet<int> scaledCopies = [];
    int effectIndex;
    bool clocksStand;
    bool mainSkillPlays;

    /// <summary>The owners whose effects run during the main skill. The dictionary belongs to the caller, who empties it.</summary>
    Dictionary<int, int>? casters;

    EffectManager() { }

    public static EffectManager GetInst() => instance;

    public static EffectManager GetInst1() => instance;

    /// <summary>Creates an effect on the bind object, or at the target position without one. Returns the effect's handle.</summary>
    /// <param name="dir">The direction that the effect faces; zero keeps the rotation of its place.</param>
    /// <param name="layer">The render layer; a negative one keeps the template's own.</param>
    /// <param name="bTimeScaler">True stops the effect's clock in a pause.</param>
    public int CreateEffect(
        string effectID,
        Transform? bindTrans,
        Vector3 targetPos,
        Vector3 dir = default,
        int ownID = 0,
        float liveTime = 0,
        float delayTime = 0,
        EffectPlayCallback? playCallback = null,
        int layer = -1,
        bool bTimeScaler = true,
        EffectPlayOverCallback? playOverCallback = null,
        object?[]? param = null
    ) =>
        CreateEffect1(
            effectID,
            EffectPosition.ON_OWNER,
            bindTrans,
            targetPos,
            dir,
            ownID,
            liveTime,
            delayTime,
            playCallback,
            layer,
            bTimeScaler,
            playOverCallback,
            param
        );

    /// <param name="posType">One of <see cref="EffectPosition"/>.</param>
    public int CreateEffect1(
        string effectID,
        int posType,
        Transform? bindTrans,
        Vector3 targetPos,
        Vector3 dir = default,
        int ownID = 0,
        float liveTime = 0,
        float delayTime = 0,
        EffectPlayCallback? playCallback = null,
        int layer = -1,
        bool bTimeScaler = true,
        EffectPlayOverCallback? playOverCallback = null,
        object?[]? param = null
    )
    {
        if (Register(effectID, ownID, liveTime, delayTime, bTimeScaler, playCallback, playOverCallback, param) is not { } item)
            return INVALID_EFFECT_ID;
        EffectPosition.Place(item.m_obj.Transform, posType, bindTrans, targetPos);
        item.Orient(dir);
        Load(item, layer, copy => EffectSetup.InScene(item, copy));
        return item.handle;
    }

    /// <summary>
    /// Creates an effect on the unit's anchor that the effect's row names; at the unit's position while the unit has no model.
    /// </summary>
    public int CreateEffect2(
        string effectID,
        IUnitBase unit,
        Vector3 dir = default,
        uint ownID = 0,
        float liveTime = 0,
        float delayTime = 0,
        int layer = -1,
        bool bTimeScaler = true,
        EffectPlayOverCallback? playOverCallback = null,
        object?[]? param = null
    )
    {
        if (FindRow(effectID) is not { } cfg)
            return INVALID_EFFECT_ID;
        var anchor = unit.showPos(cfg.bind);
        var position = anchor == null ? unit.Position : default;
        return CreateEffect(
            effectID,
            anchor,
            position,
            dir,
            (int)ownID,
            liveTime,
            delayTime,
            null,
            layer,
            bTimeScaler,
            playOverCallback,
            param
        );
    }

    /// <summary>Creates an effect for the flat maps, in place of one with the same id on the same bind object.</summary>
    /// <param name="forceAngle">Euler angles of the copy within its container.</param>
    /// <param name="sortingOrder">The effect is drawn just above this order; 0 keeps the template's own.</param>
    /// <param name="alphaDispose">A tinted mesh fades out at the removal.</param>
    public int CreateEffect3(
        string effectID,
        Transform? bindTrans,
        Vector3 targetPos,
        Vector3 dir = default,
        Vector3 forceAngle = default,
        int ownID = 0,
        float liveTime = 0,
        float delayTime = 0,
        float particleScale = 1,
        int sortingOrder = 0,
        int layer = -1,
        bool alphaDispose = false,
        float speed = 1,
        bool bTimeScaler = true,
        EffectPlayCallback? playCallback = null,
        EffectPlayOverCallback? playOverCallback = null,
        object?[]? param = null
    )
    {
        if (Register(effectID, ownID, liveTime, delayTime, bTimeScaler, playCallback, playOverCallback, param) is not { } item)
            return INVALID_EFFECT_ID;
        item.StayOnFlatMap();
        item.alphaDispose = alphaDispose;
        if (bindTrans != null && bindTrans.Find(effectID) is { } former)
            Replace(former.GameObject);
        EffectPosition.Place(item.m_obj.Transform, EffectPosition.ON_OWNER, bindTrans, targetPos);
        item.Orient(dir);
        Load(item, layer, copy => EffectSetup.OnMap(item, copy, particleScale, sortingOrder, speed, forceAngle));
        return item.handle;
    }

    public EffectItem? GetEffectItem(int effectIndex) => byHandle.GetValueOrDefault(effectIndex);

    /// <summary>Queues an effect for removal in the next update. A handle that is not live is ignored.</summary>
    public void RemoveEffect(int effectIndex)
    {
        if (byHandle.ContainsKey(effectIndex))
            toRemove.Add(effectIndex);
    }

    public void RemoveAllEffect(List<int>? keep = null)
    {
        foreach (var item in effects)
            if (keep?.Contains(item.handle) != true)
                RemoveEffect(item.handle);
    }

    /// <summary>Pauses the effects that exist now. The effects of the exempt owners run on, on the layer of the skill camera.</summary>
    public void PauseAllEffect(Dictionary<int, int>? exemptOwners = null)
    {
        casters = exemptOwners;
        Pause(Halt.Order, exemptOwners);
    }

    /// <summary>Resumes all effects, whatever has paused them.</summary>
    public void ContinueAllEffect()
    {
        casters = null;
        Continue(Halt.All);
    }

    public void OnBattlePause(bool pause)
    {
        if (pause)
            Pause(Halt.Pause, exemptOwners: null);
        else
            Continue(Halt.Pause);
    }

    /// <summary>Pauses all effects, and stops the clocks of effects that are made from now on too.</summary>
    public void OnBattlePause()
    {
        clocksStand = true;
        OnBattlePause(true);
    }

    public void OnBattleContinue()
    {
        clocksStand = false;
        OnBattlePause(false);
    }

    public void OnMainSkillPrepareBegin() => PauseAllEffect();

    /// <summary>
    /// Pauses the effects that exist when a main skill begins, but for those of its casters, until it ends. A caster who joins later takes its
    /// effects along.
    /// </summary>
    public void OnMainSkill(bool playing, Dictionary<int, int>? exemptOwners)
    {
        bool wasPlaying = mainSkillPlays;
        mainSkillPlays = playing;
        casters = playing ? exemptOwners : null;
        if (playing && !wasPlaying)
            Pause(Halt.MainSkill, exemptOwners);
        else if (!playing && wasPlaying)
            Continue(Halt.MainSkill);
        else
            foreach (var item in Placed.Where(IsExempt))
                LetRun(item);
    }

    /// <summary>Does nothing: effects run on during a super skill.</summary>
    public void OnSuperMainSkill(bool playing) { }

    public void UpDateAllEffectLayer(int layer)
    {
        foreach (var item in Placed)
            Layers.SetTree(item.m_obj, layer);
    }

    /// <summary>Scales an object, once in its life. The particles grow with the object, so their own sizes are left alone.</summary>
    public void UpdateScale(float scale, GameObject obj)
    {
        if (scale != 0 && scaledCopies.Add(obj.InstanceId))
            obj.Transform.LocalScale = new Vector3(scale);
    }

    /// <summary>Once a frame: removes what was queued, then advances the clocks.</summary>
    public void Update()
    {
        int newest = effectIndex; // effects that callbacks create during this update are first advanced in the next frame
        if (toRemove.Count > 0)
            RemoveQueued();
        for (int i = 0; i < effects.Count && effects[i].handle <= newest; i++)
        {
            var item = effects[i];
            try
            {
                Step(item);
            }
            catch (Exception e)
            {
                LoggerHelper.Except(e, "effect callback:" + item.m_effectCfg.id);
            }
        }
    }

    /// <summary>Ends all effects at once, without events, and clears every pause. Used at a restart.</summary>
    public void clearAllEffectPool()
    {
        foreach (var item in effects.ToArray())
            item.Remove(mayFade: false);
        effects.Clear();
        byHandle.Clear();
        toRemove.Clear();
        scaledCopies.Clear();
        clocksStand = false;
        mainSkillPlays = false;
        casters = null;
    }

    internal int Count => byHandle.Count;

    IEnumerable<EffectItem> Placed => effects.Where(item => !item.Removed && item.m_obj != null);

    static EffectConfig? FindRow(string effectID)
    {
        var cfg = ConfigAsset.Instance.GetById<EffectConfig>(effectID);
        if (cfg == null)
            Log.Error("effect not found:" + effectID);
        return cfg;
    }

    EffectItem? Register(
        string effectID,
        int ownID,
        float liveTime,
        float delayTime,
        bool bTimeScaler,
        EffectPlayCallback? playCallback,
        EffectPlayOverCallback? playOverCallback,
        object?[]? param
    )
    {
        if (FindRow(effectID) is not { } cfg)
            return null;
        // subscribe with the first effect: a restart clears both the event bus and the list of effects
        if (effects.Count == 0)
            Messenger.AddListener<LuaTableRef?>(BattleEventType.BATTLE_SUPER_SKILL_SKIP_RESULT, OnSuperSkillSkipped);
        var item = new EffectItem(++effectIndex, cfg)
        {
            ownId = ownID,
            m_fEndTm = liveTime > 0 ? liveTime : cfg.lifetime / 1000,
            m_fDelayTime = delayTime,
            m_bTimeScaler = bTimeScaler,
            m_playCallback = playCallback,
            m_playOverCallback = playOverCallback,
            m_arrayParam = param ?? [],
        };
        byHandle.Add(item.handle, item);
        effects.Add(item);
        return item;
    }

    /// <summary>
    /// Loads the effect's template. An effect whose template does not arrive is never shown, and stays until it is removed.
    /// </summary>
    void Load(EffectItem item, int layer, Action<GameObject> setUp)
    {
        ModelManager.GetInst().LoadModel("effect/" + item.m_effectCfg.id, layer, OnLoaded);

        void OnLoaded(EngineObject? loaded, object?[]? param)
        {
            if (loaded is not GameObject copy)
                return;
            if (item.Removed || item.m_obj == null)
            {
                GameObjectUtil.DisposeGameObject(copy);
                return;
            }
            setUp(copy);
            if (IsExempt(item))
                Layers.SetTree(item.m_obj, Layers.SkillCam);
            item.m_obj.SetActive(false);
            item.m_bLoadOver = true;
        }
    }

    /// <summary>
    /// Removes an effect that is being replaced. The removal is immediate, so that another request in the same frame finds the replacement
    /// on the bind object, not this effect.
    /// </summary>
    void Replace(GameObject former)
    {
        if (former.GetComponent<EffectContainer>() is { } container && GetEffectItem(container.handle) is { } item)
            item.Remove(mayFade: false);
        else
            GameObjectUtil.DisposeGameObject(former);
    }

    bool IsExempt(EffectItem item) => casters?.ContainsKey(item.ownId) == true;

    void Pause(Halt reason, Dictionary<int, int>? exemptOwners)
    {
        LoggerHelper.Debug($"PauseAllEffect pause all : {Time.Now}");
        foreach (var item in Placed)
        {
            if (exemptOwners?.ContainsKey(item.ownId) == true)
            {
                LetRun(item);
                continue;
            }
            LoggerHelper.Debug($"pause effect:{item.m_obj.Name}");
            item.Set(reason, true);
        }
    }

    /// <summary>Ends reasons to stand. All containers go to the default layer, but for those of a main skill that still plays.</summary>
    void Continue(Halt reasons)
    {
        LoggerHelper.Debug($"PauseAllEffect continue all : {Time.Now}");
        foreach (var item in Placed)
        {
            int layer = IsExempt(item) ? Layers.SkillCam : Layers.Default;
            if (item.m_obj.Layer != layer)
                Layers.SetTree(item.m_obj, layer);
            item.Set(reasons, false);
        }
    }

    /// <summary>Shows an effect of a main skill's caster, which the skill does not pause.</summary>
    static void LetRun(EffectItem item)
    {
        Layers.SetTree(item.m_obj, Layers.SkillCam);
        item.Set(Halt.MainSkill, false);
    }

    void Step(EffectItem item)
    {
        if (item.Removed || item.m_obj == null)
        {
            RemoveEffect(item.handle);
            return;
        }
        if (!item.m_bLoadOver || (item.m_bTimeScaler && (clocksStand || item.paused)))
            return;
        item.m_fTime += Time.Delta;
        if (!item.m_bPlay)
        {
            if (item.m_fTime < item.m_fDelayTime)
                return;
            item.Show();
            item.m_playCallback?.Invoke(item.m_obj, item.handle, item.m_arrayParam);
        }
        else if (item.HasEnded)
        {
            RemoveEffect(item.handle);
            item.m_playOverCallback?.Invoke(item.m_arrayParam);
        }
        else
            item.Update();
    }

    /// <summary>Removes the queued effects. Removals that listeners queue meanwhile wait for the next frame.</summary>
    void RemoveQueued()
    {
        int[] queued = [.. toRemove];
        toRemove.Clear();
        foreach (int handle in queued)
        {
            if (!byHandle.Remove(handle, out var item))
                continue;
            LoggerHelper.Debug($"effectmanager do remove effectIndex:{effectIndex},count:{effects.Count},name:{item.m_obj.Name}");
            effects.Remove(item);
            item.Remove(mayFade: true);
            Announce(handle);
        }
    }

    static void Announce(int handle) => Messenger.Broadcast(BattleEventType.BATTLE_EFFECT_REMOVE, handle);

    /// <summary>
    /// Removes the effects of a super skill, which carry a flag as their first parameter. Each is announced now, and again at its removal.
    /// </summary>
    void OnSuperSkillSkipped(LuaTableRef? result)
    {
        foreach (var item in effects.FindAll(item => item.m_arrayParam is [bool, ..]))
        {
            RemoveEffect(item.handle);
            Announce(item.handle);
        }
    }
}
