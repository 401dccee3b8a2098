/// <summary>
/// Holds the label and the toggle of an area's entry. Nothing here uses it; it is kept for templates and scripts that name it.
/// </summary>
public partial class AreaNum : Component
{
    [Authored]
    public Text msg;

    [Authored]
    public Toggle itemToggle;
}
