using uiext;

/// <summary>A group of names of its own in the template; the script finds them among those of the whole panel.</summary>
[Authored]
public sealed class LuaSubItem : Component
{
    public List<BindItem> bindObjs = [];
    public string luaFile = "";
    public string field = "";
}
