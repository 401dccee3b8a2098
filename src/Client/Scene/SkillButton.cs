using kq;

/// <summary>A hero's skill button in a battle. Nothing here uses it; the scripts draw the buttons.</summary>
public partial class SkillButton : Component
{
    public void UpdateInfo(Role r) { }
}
