/// <summary>Objects that the city's scene keeps for its scripts.</summary>
[LuaVisible, Authored]
public class BuildMapHelper : Component
{
    public NeiChengCityHelper? neichengHelper;
    public loadmap? loadmap;
}
