using kq.BattleScene;
using kq.skill;

/// <summary>The static state of the hero battle and its skills, which a restart resets.</summary>
static class BattleState
{
    /// <summary>Resets the state. The running battle is destroyed first, while its models and effects can still be given back.</summary>
    public static void Reset()
    {
        EngineObject.DestroyImmediate(FightUtil.curScene);
        BattleSceneController.Reset();
        FightFont.Reset();
        FightUtil.Reset();
        CombatTime.Reset();
        Time.Scale = 1; // the battle's speed is that of the whole game
    }
}
