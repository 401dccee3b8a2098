namespace kq.skill.model;

/// <summary>
/// The values of <c>BulletConfig.movetype</c>. Nothing here uses it; <see cref="SkillBullet"/> chooses a bullet's path by the curve type
/// that the scripts pass.
/// </summary>
public static class BulletMoveType
{
    public const int NONE = 1;
    public const int LINE = 2;

    /// <summary>An arc.</summary>
    public const int PAOWU = 5;
}
