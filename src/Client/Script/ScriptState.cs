/// <summary>The scripts take their leave, then their host is closed.</summary>
static class ScriptState
{
    public static void Reset()
    {
        if (LuaManager.Instance is not { } scripts)
            return;
        scripts.CallFunVoid("GameController.Destory");
        scripts.CallFunVoid("ConfigAsset.Destory");
        scripts.Close();
    }
}
