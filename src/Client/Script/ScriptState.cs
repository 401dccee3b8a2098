/// <summary>Lets the scripts clean up at the end of a run, then closes their host.</summary>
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
