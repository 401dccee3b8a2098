/// <summary>
/// The named parts of a sprite unit, in three parallel lists. A record inside the unit's template, so that each copy of the unit
/// finds its own parts.
/// </summary>
[LuaVisible, Authored]
public class F2BuildingScriptable
{
    public List<string> nameList = [];
    public List<Transform?> transList = [];
    public List<SpriteRenderer?> sprList = [];
}
