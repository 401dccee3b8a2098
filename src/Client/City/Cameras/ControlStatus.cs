/// <summary>What the player's fingers are doing with a map camera.</summary>
public enum ControlStatus
{
    None = 0,
    Zoom = 1,
    Drag = 2,
}
