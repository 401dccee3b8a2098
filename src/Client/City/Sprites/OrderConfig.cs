/// <summary>The sorting order of a part of a sprite unit.</summary>
[LuaVisible]
public class OrderConfig
{
    /// <summary>The value is the order itself; else it is added to the unit's.</summary>
    public bool stable;
    public int value;
}
