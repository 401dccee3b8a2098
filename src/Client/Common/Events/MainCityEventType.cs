/// <summary>Events of the 3D main city.</summary>
public static class MainCityEventType
{
    /// <summary>The main city's controller has started and takes orders.</summary>
    public const string INIT = "MainCityInit";

    /// <summary>A building was tapped. Carries the building's id.</summary>
    public const string CLICK_BUILDING = "CLICK_NEICHENGBUILD";

    /// <summary>Asks where the building with this id lies on the interface.</summary>
    public const string GET_POSITION = "GetCityPos";

    /// <summary>Answers <see cref="GET_POSITION"/> with a point of the root canvas.</summary>
    public const string RETURN_POSITION = "ReturnCityPos";
}
