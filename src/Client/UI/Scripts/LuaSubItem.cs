using uiext;

/// <summary>
/// Groups some of a template's bound objects. The script finds their names directly in the panel's table, not in a table of the group.
/// </summary>
[Authored]
public sealed class LuaSubItem : Component
{
    public List<BindItem> bindObjs = [];
    public string luaFile = "";
    public string field = "";
}
