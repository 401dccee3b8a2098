using kq.BattleScene;
using kq.model;
using kq.skill;

namespace kq.battlescene;

// Pausing the units: all of them in a pause or a super skill, all but the casters during a main skill.
public abstract partial class IBattleScene
{
    public readonly SceneStatus sceneStatus = new();

    /// <summary>The ids of the units whose main skill is playing, as keys. The effect manager reads this dictionary too.</summary>
    public readonly Dictionary<int, int> curMainSkillRoles = [];

    public SceneSpeedManager sceneSpeedMgr { get; private set; }

    /// <summary>True while a super main skill is being released.</summary>
    public bool m_bSuperSkilling { get; private set; }

    /// <summary>False while a skill's cinematic plays.</summary>
    public bool m_bSkillAnimaPlayOver { get; protected set; } = true;
    public bool bContinue { get; set; } = true;

    /// <summary>Why the heroes stand at present, for those who join them.</summary>
    Halt halts;

    public bool isMainSkillRole(int id) => curMainSkillRoles.ContainsKey(id);

    public void OnBattlePause(bool pause)
    {
        if (pause == sceneStatus.pause)
            return;
        sceneStatus.pause = pause;
        EffectManager.GetInst().OnBattlePause(pause);
        m_skillStageHandler.OnBattlePause(pause);
        PauseAllRole(pause);
        popTextPlayer?.OnPause(pause);
    }

    /// <summary>Begins or ends the pause for a main skill. Each beginning adds a caster; one end clears all casters.</summary>
    public void OnMainSkill(bool on, int unitID)
    {
        if (on)
            curMainSkillRoles[unitID] = 1;
        else
            curMainSkillRoles.Clear();
        sceneStatus.mainSkill = on;
        EffectManager.GetInst().OnMainSkill(on, curMainSkillRoles);
        m_skillStageHandler.OnMainSkill(on, unitID);
        LoggerHelper.Debug($"PauseOnMainSkill on main skill:{unitID},{curMainSkillRoles.Count},on:{on}");
        PauseOnMainSkill(on);
    }

    /// <summary>Pauses all heroes but the casters, who go onto the layer of the skill camera; false resumes all heroes.</summary>
    public virtual void PauseOnMainSkill(bool pause)
    {
        HaltAll(Halt.MainSkill, pause);
        foreach (var (id, role) in allRoles)
        {
            if (!pause)
            {
                role.curUseDaZhao = false;
                SceneUtil.ChangeLayers(role.GetBody()?.GameObject, LayerConst.DEFAULT);
            }
            else if (isMainSkillRole((int)id))
            {
                SceneUtil.ChangeLayers(role.GetBody()?.GameObject, LayerConst.skillcam);
                LoggerHelper.Debug($"PauseOnMainSkill {id},{curMainSkillRoles.Count}");
            }
        }
        LoggerHelper.Debug($"PauseOnMainSkill {pause}");
        cameraEffect?.isDark = pause;
    }

    public void OnSuperMainSkill(bool on)
    {
        if (on == sceneStatus.superSkill)
            return;
        sceneStatus.superSkill = on;
        EffectManager.GetInst().OnSuperMainSkill(on);
        HaltAll(Halt.SuperSkill, on);
        m_skillStageHandler.OnSuperMainSkill(on);
    }

    /// <summary>
    /// Ends a super skill with its cinematic, if the scripts have not done so: the halt, and the lead of the self clock, by which the skill's
    /// bullets are shifted.
    /// </summary>
    internal void EndSuperSkill()
    {
        if (!sceneStatus.superSkill)
            return;
        CombatTime.OnSuperMainSkill(false);
        OnSuperMainSkill(false);
    }

    public void PauseAllRole(bool pause)
    {
        HaltAll(Halt.Pause, pause);
        foreach (var formation in allSoldierUnits.Values.OfType<SoldierUnit>())
            formation.Hold(pause);
    }

    /// <summary>Halts all heroes for one reason, or lets those go on who have no other reason to stand.</summary>
    internal void HaltAll(Halt reason, bool on)
    {
        halts = on ? halts | reason : halts & ~reason;
        foreach (var (id, role) in allRoles)
            role.stance.Set(reason, on && HaltsOf(id).HasFlag(reason));
    }

    protected bool IsPaused => halts.HasFlag(Halt.Pause);

    /// <summary>Why this hero has to stand. Those whose main skill plays do not stand for it.</summary>
    internal Halt HaltsOf(uint id) => isMainSkillRole((int)id) ? halts & ~Halt.MainSkill : halts;

    /// <summary>
    /// Ends all pauses. A battle that starts in place of a paused one would otherwise stay dark, and miss its first pause.
    /// </summary>
    void EndPauses()
    {
        OnBattlePause(false);
        OnSuperMainSkill(false);
        if (sceneStatus.mainSkill)
            OnMainSkill(false, 0);
        halts = Halt.None;
    }

    void OnReleaseSuperMainSkill(bool releasing)
    {
        m_bSuperSkilling = releasing;
        HaltAll(Halt.Cinematic, releasing);
    }

    void OnReleaseCaptainSkill(bool releasing) => HaltAll(Halt.CaptainSkill, releasing);

    public class SceneStatus
    {
        public bool pause;
        public bool mainSkill;
        public bool superSkill;
        public float battleSpeed = 1;
        public float localSpeed = 1;

        public void Reset()
        {
            pause = mainSkill = superSkill = false;
            battleSpeed = localSpeed = 1;
        }
    }
}
