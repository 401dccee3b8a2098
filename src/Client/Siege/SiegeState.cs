/// <summary>Empties the static state of the siege and of the soldiers in the home city.</summary>
public static class SiegeState
{
    /// <summary>Must run while the model service and the scripts are still there: units hold models and script tables.</summary>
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
