/// <summary>Events of the 3D main city.</summary>
public static class MainCityEventType
{
    /// <summary>Its controller has started and takes orders.</summary>
    public const string INIT = "MainCityInit";

    /// <summary>A building was tapped: its id.</summary>
    public const string CLICK_BUILDING = "CLICK_NEICHENGBUILD";

    /// <summary>Asks where the building with this id lies on the interface.</summary>
    public const string GET_POSITION = "GetCityPos";

    /// <summary>The answer: a point of the root canvas.</summary>
    public const string RETURN_POSITION = "ReturnCityPos";
}
