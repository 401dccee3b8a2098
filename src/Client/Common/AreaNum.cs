/// <summary>Two references of an area's label, for scripts and other components.</summary>
public partial class AreaNum : Component
{
    [Authored]
    public Text msg;

    [Authored]
    public Toggle itemToggle;
}
