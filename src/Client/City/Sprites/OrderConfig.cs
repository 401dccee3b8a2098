/// <summary>The sorting order of a part of a sprite unit.</summary>
[LuaVisible]
public class OrderConfig
{
    /// <summary>Whether <see cref="value"/> is the order itself; otherwise it is added to the unit's order.</summary>
    public bool stable;
    public int value;
}
