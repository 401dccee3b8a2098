using kq.BattleScene;
using kq.skill;

/// <summary>What the hero battle and its skills keep for a run.</summary>
static class BattleState
{
    /// <summary>The running battle goes first, while its models and effects can still be given back.</summary>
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
