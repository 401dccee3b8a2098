using uiext;

/// <summary>An object, or several, under the name that the script knows them by.</summary>
[Authored]
[LuaVisible("BindItem")]
public sealed class BindItem
{
    public string name = "";
    public EngineObject? obj;
    public EngineObject[]? objArr;
}
