namespace kq.skill.SkillAnimaShow;

/// <summary>Plays an authored motion on its object. Offsets are world units.</summary>
public class SkillAnim : Component
{
    public SkillAnimData? data;
    public float xMult = 1;
    public float yMult = 1;
    public float zMult = 1;

    /// <summary>Turns the offsets.</summary>
    public Quaternion rot = Quaternion.Identity;

    public void StartAnim(float duration) => NotBuilt.Log();
}
