namespace kq.city;

/// <summary>The fight in the home city, as the city sees it. The component that runs it belongs to the siege code.</summary>
[LuaHandle]
public interface ICityFight
{
    /// <summary>A city map has been loaded: scripts reach this fight from now on.</summary>
    void BecomeCurrent();

    /// <summary>The city is being torn down.</summary>
    void DestroyAllSoldiers();
}
