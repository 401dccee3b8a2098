using kq;

/// <summary>A hero's skill button in a battle. The scripts draw it.</summary>
public partial class SkillButton : Component
{
    public void UpdateInfo(Role r) { }
}
