/// <summary>The static state of this folder.</summary>
public static class SiegeState
{
    /// <summary>Runs while the model service and the scripts are still there: units hold of both.</summary>
    public static void Reset()
    {
        F2Util.ExitMap();
        F2Util.Reset();
        F2BuildUtil.Reset();
        F2BattleManager.mapManager = null;

        BuildRoleUtil.DestroyAllSoldiers();
        BuildRoleUtil.roleManager = null;
        BuildF2Util.battleManager?.Clear();
        BuildF2Util.battleManager = null;
    }
}
