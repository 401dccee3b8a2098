/*
 * Skill stages arrive here as SkillActionData, are checked against the scene and the skill tables,
 * and become visible through effects, poses and messages. SkillStageStart either begins a
 * cinematic or plays the skill in the scene; the later stages add singing, flight and bullets.
 * Handles saved through SaveSkillEffect stay in mapSkillEffect until OnEffectRemove drops them or
 * the last main skill ends. Update drives the bullets and the cinematic every frame. Scene must be
 * set before the first stage, and Awake and Destroy bracket the handler's use.
 */
using kq.battlescene;
using kq.evt;
using kq.model;

namespace kq.skill;

/// <summary>
/// Turns the stages of a skill into effects, sounds, poses, bullets and cinematics. The handler decides nothing about the battle, and a
/// stage stops silently at the first missing unit, body or table row. A script listener that fails never ends a stage. Main thread only.
/// </summary>
public class SkillStageHandler : ISkillStageHandler
{
    const string MAIN_SKILL_BURST = "dazhao_baodian";
    const string COMBO_PANEL = "fuben/LianJi";
    const int BREAK_COLOR_ROW = 18;

    /// <summary>The <c>tp</c> of units that never turn, and whose bullets are drawn with the main skill.</summary>
    const int FIXED_UNIT = 6;

    // indices into SkillShowConfig.soundDelay
    const int START_SOUND = 1;
    const int FLY_SOUND = 2;

    // BulletConfig.pos of a standing bullet
    const int ON_TARGET = 1;
    const int ON_ATTACKER = 2;

    /// <summary>The live effects that the stages of each unit have made.</summary>
    public readonly Dictionary<uint, List<int>> mapSkillEffect = [];

    /// <summary>Effects that a bullet's end removes, by bullet index. No stage adds an entry: bullets end by themselves.</summary>
    public readonly Dictionary<int, int> bulletDict = [];

    /// <summary>The last cinematic. One that has ended by itself stays here until the next begins.</summary>
    public SkillAnimaBase? m_skillAnima;

    readonly SkillBullet skillBullet = new();
    SkillEffectBehave effectBehave;
    /// <summary>
    /// Kept apart from bSuperMainSkill, so that the end of one kind of skill does not unfreeze the
    /// bullets while the other still runs; OthersAreFrozen joins them.
    /// </summary>
    bool bMainSkill;
    bool bSuperMainSkill;

    /// <summary>The bone of a cinematic's hero at which wires start.</summary>
    Transform? wireStart;

    public IBattleScene Scene { get; set; }

    /// <summary>
    /// Must be set before a fly stage whose row has a flight or link effect, since the field is
    /// used there without a null check.
    /// </summary>
    public SkillEffectBehave EffectBehave
    {
        set => effectBehave = value;
    }

    /// <summary>
    /// Keeps mapSkillEffect in step with effects that end by themselves. Destroy must remove this
    /// same method.
    /// </summary>
    public void Awake() => Messenger.AddListener<int>(BattleEventType.BATTLE_EFFECT_REMOVE, OnEffectRemove);

    public void Destroy()
    {
        // Unsubscribing comes first, so removals announced while the cinematic ends no longer
        // reach OnEffectRemove.
        Messenger.RemoveListener<int>(BattleEventType.BATTLE_EFFECT_REMOVE, OnEffectRemove);
        DropCinematic();
    }

    public void Update()
    {
        skillBullet.Update(CombatTime.selfTime, OthersAreFrozen);
        m_skillAnima?.Update(); // after the bullets, whose clock falls back only in the next frame when this ends the skill
    }

    /// <summary>Does nothing: the scene pauses units and effects itself, and bullets stop with their clock.</summary>
    public void OnBattlePause(bool pause) { }

    /// <summary>
    /// Only the end is reported to the bullets directly; the start reaches them through
    /// OthersAreFrozen, which Update passes on every frame.
    /// </summary>
    public void OnMainSkill(bool on, int unitID)
    {
        bMainSkill = on;
        if (!on)
            skillBullet.OnMainSkillEnd(CombatTime.backTime);
    }

    public void OnSuperMainSkill(bool on)
    {
        bSuperMainSkill = on;
        if (!on)
            skillBullet.OnMainSkillEnd(CombatTime.backTime);
    }

    public void SkillStageStart(SkillActionData info)
    {
        // Sent before the table look-up, so listeners learn the skill type even when a row is
        // missing.
        Messenger.Broadcast(BattleEventType.BATTLE_SKILL_ARENA_STATUS_CHANGE, info.skilltype);
        if (SkillRows.Of(info) is not var (skill, show))
            return;
        PlaySound(show.skillvoice, 0);
        LoggerHelper.Debug($"SkillStageStart:{info.skillid}");
        // A cinematic replaces the rest of this stage: no pose, announcement, turn or area effect
        // follows from here. An ordinary skill takes this path too when its show row names a
        // skillanim.
        if (info.skilltype == SkillKind.SUPER || !string.IsNullOrEmpty(show.skillanim))
        {
            BeginCinematic(info);
            return;
        }
        if (HeroWithBody(info.unitid) is not { } actor || HeroWithBody(info.target) is not { } target)
            return;
        if (info.skilltype != SkillKind.WITHOUT_POSE)
            actor.OnSkillStageStart();
        if (info.skilltype == SkillKind.MAIN)
            AnnounceMainSkill(actor, skill, info);
        if (actor.GetBody() == null)
            return; // a listener has removed the actor
        // The turn precedes the area effects because they take their direction from the body's
        // Forward. A skill aimed at its own caster leaves the facing alone.
        if (actor != target && info.skilltype != SkillKind.WITHOUT_POSE && actor.cfg.tp != FIXED_UNIT)
            actor.ctrl?.LookAt(target);
        new AreaEffects(this, info, skill, actor, target).Show(show);
    }

    public void SkillStageSing(SkillActionData info)
    {
        if (HeroWithBody(info.unitid) is not { } actor)
            return;
        // The hero stops even when the skill has no singing effect.
        actor.StopMove();
        if (SkillRows.Effect(SkillRows.Show((int)info.skillid)?.sing) is not { } effect)
            return;
        int handle = BoneEffect.Create(effect, actor, info.unitid, LayerConst.DEFAULT);
        // The handle has two owners: the hero itself, and the per-unit map that forgets it when
        // the effect is removed.
        actor.SaveEffect(handle);
        SaveSkillEffect(info.unitid, handle);
    }

    public void SkillStagePrepare(SkillActionData info)
    {
        // Accepts heroes only, whereas OnShowSkillStartEffect called directly also serves
        // formations.
        if (Scene.GetRoleById(info.unitid) != null)
            OnShowSkillStartEffect(info);
    }

    /// <summary>Plays the start effects of a hero or a formation, and a hero's pose.</summary>
    public void OnShowSkillStartEffect(SkillActionData info)
    {
        if (Scene.FindUnit(info.unitid) is not { } actor)
            return;
        var hero = actor as Role;
        // Comes before the look-ups, so the direction is reset even when the target or a table row
        // is missing.
        hero?.ResetDir();
        if (Scene.FindUnit(info.target) is not { } aim || SkillRows.Of(info) is not var (skill, show))
            return;
        // The stage is an index into the start list: with two entries, stages 0 and 1 show effects
        // and a pose, while stage 2 only plays the sound. A null list makes the comparison false.
        if (info.stage < show.start?.Length)
        {
            new StartEffects(this, info, skill, actor, aim).Show(show);
            if (hero != null && info.skilltype != SkillKind.WITHOUT_POSE)
                Pose(hero, aim, info, skill, show);
        }
        PlaySound(show.startSound, show.soundDelay(START_SOUND));
    }

    public void SkillStageFly(SkillActionData info)
    {
        LoggerHelper.Debug($"SkillStageFly id:{info.skillid},destx:{info.destPosX},desty:{info.destPosY}");
        if (HeroWithBody(info.unitid) is not { } actor || HeroWithBody(info.flyid) is not { } start)
            return;
        if (SkillRows.Of(info) is not var (_, show))
            return;
        // The action's destination is on the ground plane, so its second coordinate becomes Z and
        // the height is fixed at 1: (3, 5) gives (3, 1, 5).
        var point = new Vector3(info.destPosX, 1, info.destPosY);
        // A missing end unit does not stop the stage; the flight and the single wire then receive
        // null together with the destination point.
        var end = HeroWithBody(info.target);
        if (end == null)
            LoggerHelper.Debug("null body");
        int layer = SkillKind.IsRefined(actor, info) ? LayerConst.fitskill : LayerConst.DEFAULT;
        // A row with a nonzero flyDelay starts no flight here, and linkDelay decides the same for
        // wires.
        if (show.flyDelay == 0 && SkillRows.Effect(show.fly) is { } fly)
            SaveSkillEffect(info.unitid, effectBehave.Fly(actor, start, end, point, info.flyTime, fly, layer, show));
        if (show.linkDelay == 0 && SkillRows.Effect(show.link) is { } link)
        {
            // A size of 0 asks for one wire to the action's target or destination. The start bone
            // is looked up in this branch, and is null when there is no cinematic.
            if (info.size == 0)
            {
                wireStart = m_skillAnima?.FindBone(link.bind);
                WireTo(end, point, link);
            }
            // Each real target that is still a hero in the scene gets its own wire and its own
            // handle; the others are skipped.
            foreach (uint id in info.realTargets ?? [])
                if (Scene.GetRoleById(id) is { } target)
                    WireTo(target, target.Position, link);
        }
        PlaySound(show.flySound, show.soundDelay(FLY_SOUND));

        void WireTo(Role? target, Vector3 position, EffectConfig wire) =>
            SaveSkillEffect(info.unitid, effectBehave.Wire(actor, start, target, position, wire, layer, wireStart));
    }

    public void SkillStageBulletBegin(
        int tpid,
        uint attackerID,
        uint startID,
        uint targetID,
        int skillid,
        int bulletid,
        int bulletidx,
        float tm,
        Vector3 endPos
    )
    {
        if (Scene.GetRoleById(attackerID) is not { } attacker || Scene.GetRoleById(startID) is not { } start)
            return;
        if (ConfigAsset.Instance.GetById<BulletConfig>(bulletid) is not { } bullet)
            return;
        LoggerHelper.Debug($"SkillStageBulletBegin target:{targetID}");
        if (SkillRows.Effect(bullet.fx) is not { } effect)
            return;
        // May be null: a moving bullet is still added with its end position, while a standing
        // bullet on the target is then not shown.
        var target = Scene.GetRoleById(targetID);
        int layer = BulletLayer(attacker, skillid);
        if (bullet.fxmove != 0)
        {
            skillBullet.AddBullet(tpid, bullet, start, target, endPos, tm, layer, effect, OthersAreFrozen);
            return;
        }
        var anchor = bullet.pos switch
        {
            ON_TARGET => target,
            ON_ATTACKER => attacker,
            _ => null,
        };
        // Integer division drops the fraction: a waittime of 1500 delays the effect by 1 second,
        // and 999 by none.
        int wholeSeconds = bullet.waittime / 1000;
        if (anchor?.GetBody() != null)
            BoneEffect.Create(effect, anchor, attackerID, layer, wholeSeconds);
    }

    public void SkillStageBulletEnd(int bulletidx)
    {
        if (bulletDict.TryGetValue(bulletidx, out int handle))
            effectBehave.EndBullet(handle);
    }

    public void SkillStageAction(SkillActionData info)
    {
        // This stage shows nothing itself. It only reports the end of the skill, which matters
        // when the skill is the actor's main skill.
        if (HeroWithBody(info.unitid) != null && HeroWithBody(info.target) != null && SkillRows.Of(info) != null)
            AllHeroSkillOver(info, false);
    }

    public void SkillStageInterrupt(SkillActionData info)
    {
        LoggerHelper.Debug($"SkillStageInterrupt act:{info.action},id:{info.unitid},skill:{info.skillid}");
        // Only the cinematic of this very action is dropped, so a late interrupt does not cut off
        // another one. SkillStageOwnInterruptOwn makes no such comparison.
        if (SkillKind.MayBeCinematic(info) && m_skillAnima?.IsSame(info) == true)
            DropCinematic();
        if (LivingHero(info.unitid) is { } actor)
        {
            if (info.action == SkillActionCode.BROKEN)
                ShowBreak(actor);
            actor.ctrl?.InterruptSkill();
        }
        // Runs even when the actor is dead or has no body; otherwise its main skill would stay
        // marked as running and keep the other heroes halted.
        AllHeroSkillOver(info, false);
    }

    public void SkillStageOwnInterruptOwn(SkillActionData info)
    {
        if (SkillKind.MayBeCinematic(info))
            DropCinematic();
        LivingHero(info.unitid)?.ctrl?.InterruptSkill();
        AllHeroSkillOver(info, false);
    }

    public void SkillStageEnd(SkillActionData info) => LivingHero(info.unitid)?.ctrl?.OnSkillStageEnd();

    /// <summary>Notes that a hero's main skill is over. When no other main skill runs, all heroes resume.</summary>
    /// <param name="bInterrupt">The hero is the action's target, not its actor.</param>
    public void AllHeroSkillOver(SkillActionData info, bool bInterrupt)
    {
        // Any skill other than the hero's main skill is ignored here, so callers need not check
        // the kind first.
        if (Scene.GetRoleById(bInterrupt ? info.target : info.unitid) is not { } hero || info.skillid != hero.cfg.mainskill)
            return;
        // Must be cleared before the search below, which would otherwise find this hero. With two
        // main skills running, the first to end stops at the search and the second releases
        // everyone.
        hero.curUseDaZhao = false;
        if (Scene.allRoles.Values.Any(role => role.curUseDaZhao))
            return;
        LoggerHelper.Debug($"PauseAllEffect continue all role: {Time.Now}");
        Scene.HaltAll(Halt.MainSkill, false);
        // Forgets the handles of all units without ending their effects.
        mapSkillEffect.Clear();
        Messenger.Broadcast(BattleEventType.BATTLE_ROLE_ALL_CONTINUE);
    }

    /// <summary>Opens the combo panel with the number of targets.</summary>
    public void delayTimerFun(SkillActionData info, uint size) =>
        Messenger.Broadcast(UIEventType.SHOW_DIALOG, COMBO_PANEL, new ShowDialogData { data = size, isHideCamera = false });

    public void SaveSkillEffect(uint unitid, int handle)
    {
        // Handles up to INVALID_EFFECT_ID stand for no effect, so callers may pass a creation
        // result unchecked.
        if (handle <= EffectManager.INVALID_EFFECT_ID)
            return;
        if (!mapSkillEffect.TryGetValue(unitid, out var handles))
            mapSkillEffect[unitid] = handles = [];
        handles.Add(handle);
    }

    bool OthersAreFrozen => bMainSkill || bSuperMainSkill;

    Role? HeroWithBody(uint id) => Scene.GetRoleById(id) is { } hero && hero.GetBody() != null ? hero : null;

    Role? LivingHero(uint id) => HeroWithBody(id) is { isDead: false } hero ? hero : null;

    void OnEffectRemove(int handle)
    {
        // Returning at the first match is enough for a handle saved under one unit. Only the inner
        // list changes, so the enumeration of the dictionary stays valid.
        foreach (var handles in mapSkillEffect.Values)
            if (handles.Remove(handle))
                return;
    }

    void BeginCinematic(SkillActionData info)
    {
        // The listeners of the former cinematic's end may send further actions, which reuse the record.
        var action = info.clone();
        // Read now for the same reason as the clone: after DropCinematic the record may describe
        // another action.
        uint size = info.size;
        // Has to be set before DropCinematic, which calls SkillStageEnd on the former cinematic.
        if (m_skillAnima is SkillAnimaSuperMainSkill former)
            former.endsSkill = false;
        DropCinematic();
        // Stored before Begin, so stages that arrive during Begin already find the new cinematic.
        // The cloned action is disposed as soon as Begin returns and must not be used later.
        m_skillAnima = new SkillAnimaSuperMainSkill(this);
        m_skillAnima.Begin(action);
        action.Dispose();
        Messenger.Broadcast(BattleEventType.BATTLE_LIANJI_SIZE, size);
    }

    /// <summary>Ends the current cinematic, and any that a listener of its end begins.</summary>
    void DropCinematic()
    {
        while (m_skillAnima is { } cinematic)
        {
            // Cleared before the call, so a nested DropCinematic cannot end the same cinematic
            // twice.
            m_skillAnima = null;
            cinematic.SkillStageEnd();
        }
    }

    /// <summary>
    /// Heroes get the full start with burst effect, bosses only a message and the skill's name, and
    /// other units nothing. The boss message carries starttm as the table has it, in milliseconds.
    /// </summary>
    static void AnnounceMainSkill(Role actor, SkillConfig skill, SkillActionData info)
    {
        if (actor.unitInfo.eType == eUnitType.UNITTYPE_HERO)
            OnMainSkillStart(actor, skill, info);
        else if (actor.unitInfo.eType == eUnitType.UNITTYPE_NPC && actor.unitInfo.isBoss)
        {
            Messenger.Broadcast(BattleEventType.BATTLE_NPC_MAIN_SKILL_SING, skill.starttm);
            actor.ctrl?.showMainSkillText(true, skill.name);
        }
    }

    static void OnMainSkillStart(Role hero, SkillConfig skill, SkillActionData info)
    {
        hero.ctrl?.showMainSkillText(true, skill.name);
        // Set before the broadcast, so listeners already see the main skill as running.
        // AllHeroSkillOver clears it.
        hero.curUseDaZhao = true;
        Messenger.Broadcast(BattleEventType.BATTLE_SKILL_USE_END, info);
        // Without this row there is no burst, and so no BATTLE_MAINSKILL_PREPARE_END from its
        // callback.
        if (SkillRows.Effect(MAIN_SKILL_BURST) is not { } burst)
            return;
        uint id = hero.unitInfo.unitID;
        EffectManager
            .GetInst()
            .CreateEffect(
                burst.id,
                hero.GetBone(burst.bind),
                Vector3.Zero,
                ownID: (int)id,
                layer: LayerConst.skillcam,
                playOverCallback: OnPrepareEffectPlayOver,
                param: [id]
            );
    }

    static void OnPrepareEffectPlayOver(object?[] param) => Messenger.Broadcast(BattleEventType.BATTLE_MAINSKILL_PREPARE_END);

    static void Pose(Role hero, IUnitBase aim, SkillActionData info, SkillConfig skill, SkillShowConfig show)
    {
        const int AT_ITSELF = 1;
        // A skill on the caster itself has no direction. Otherwise height is ignored: from (1, 0,
        // 3) to (4, 2, 3) gives (3, 0, 0), not normalised.
        var direction = skill.target == AT_ITSELF ? Vector3.Zero : (aim.Position - hero.Position) with { Y = 0 };
        // Zero unless the skill is channelled; casttype [2, 500, 4] with starttm 300 gives 0.3 +
        // 0.5 * 4 = 2.3 seconds.
        float seconds = cfgutil.SkillConfigUtil.GetSkillAnimaLiveTime(skill.id);
        hero.StopMove();
        hero.ReleaseSkill(info.stage, show, direction, seconds, skill, info.skillActionid);
    }

    static int BulletLayer(Role attacker, int skillid)
    {
        // Tested first, so a fixed unit's bullets use this layer even for its godskill.
        if (attacker.cfg.tp == FIXED_UNIT)
            return LayerConst.skillcam;
        return skillid == attacker.cfg.godskill ? LayerConst.fitskill : LayerConst.DEFAULT;
    }

    void ShowBreak(Role actor)
    {
        actor.ctrl?.breakSuperSkillbar();
        Scene.ShowPopText(actor.unitInfo.unitID, "", BREAK_COLOR_ROW);
        Messenger.Broadcast(BattleEventType.BATTLE_MAIN_SKILL_BREAK, actor.cfg.id);
    }

    static void PlaySound(string? name, int delayMilliseconds)
    {
        // An empty name is silent, so callers pass table values unchecked. The message carries
        // seconds: a delay of 500 is sent as 0.5.
        if (!string.IsNullOrEmpty(name))
            Messenger.Broadcast(AudioEventType.PLAY_SOUND, name, delayMilliseconds / 1000f);
    }
}
