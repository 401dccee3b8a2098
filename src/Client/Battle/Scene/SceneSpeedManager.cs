/*
 * Holds the speed factors and skill flags of a battle for others to read, and carries a pause out.
 * The setters only store their value; PauseBattle and ContinueBattle go through SetPaused, which
 * passes the change on to the effects and to the scene's heroes.
 */
using kq.battlescene;
using kq.skill;

namespace kq.BattleScene;

/// <summary>The speeds of a battle, and a pause of its effects and heroes.</summary>
public class SceneSpeedManager(IBattleScene battleScene, ISkillStageHandler skillStageHandler)
{
    public enum Status
    {
        NORMAL = 1,
        PAUSE,
        SUPERMAINSKILL,
        MAINSKILL,
    }

    public Status status = Status.NORMAL;

    public ISkillStageHandler skillStageHandler { get; } = skillStageHandler;
    public float globalSpeed { get; private set; } = 1;
    public float localSpeed { get; private set; } = 1;
    public bool pause { get; private set; }
    public bool superSkill { get; private set; }
    public bool mainSkill { get; private set; }

    public void PauseBattle() => SetPaused(true);

    public void ContinueBattle() => SetPaused(false);

    public void SuperMainSkillStart() => superSkill = true;

    public void SuperMainSkillStop() => superSkill = false;

    public void MainSkillStart() => mainSkill = true;

    public void MainSkillStop() => mainSkill = false;

    public void SetSpeed(float speed) => localSpeed = speed;

    public void SetGlobalSpeed(float speed) => globalSpeed = speed;

    void SetPaused(bool paused)
    {
        // Pauses are not counted: after two calls of PauseBattle, one ContinueBattle resumes the
        // battle, and a repeated call does not reach the effects or heroes again.
        if (pause == paused)
            return;
        pause = paused;
        EffectManager.GetInst().OnBattlePause(paused);
        battleScene.PauseAllRole(paused);
    }
}
