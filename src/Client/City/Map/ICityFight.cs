namespace kq.city;

/// <summary>The fight in the home city, as the city sees it. The component that runs it belongs to the siege code.</summary>
[LuaHandle]
public interface ICityFight
{
    /// <summary>Called when a city map has been loaded: scripts reach this fight from now on.</summary>
    void BecomeCurrent();

    /// <summary>Called when the city is torn down.</summary>
    void DestroyAllSoldiers();
}
