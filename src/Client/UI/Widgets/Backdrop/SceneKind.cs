/// <summary>The scene views that have a camera of their own.</summary>
public enum SceneKind
{
    /// <summary>The 3D town centre behind the main panel.</summary>
    MainCity,

    /// <summary>The town on its grid, where the player builds.</summary>
    Town,
    WorldMap,
    Campaign,
    Exploration,
    Siege,
}
