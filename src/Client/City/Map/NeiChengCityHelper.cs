/// <summary>Values that the inner-city scene keeps for its scripts.</summary>
[LuaVisible, Authored]
public class NeiChengCityHelper : Component
{
    public LuaBehaviour? lb;
    public string rootlist = "";
    public string buildingpath = "";
}
