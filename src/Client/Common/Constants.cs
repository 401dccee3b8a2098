/// <summary>
/// The measures and animator states of <see cref="ConstantDatas"/> under a second name. Nothing here uses it; the client reads
/// <see cref="ConstantDatas"/>.
/// </summary>
public static class Constants
{
    public const float GRID_SIZE = ConstantDatas.GRID_SIZE;
    public const int GAP_X = ConstantDatas.GAP_X;
    public const float GAP_Y = ConstantDatas.GAP_Y;
    public const int SCREEN_WIDTH = ConstantDatas.SCREEN_WIDTH;
    public const float ASSAULT_SPEED = ConstantDatas.ASSAULT_SPEED;
    public const float SKILL_GAP = ConstantDatas.SKILL_GAP;
    public const float LSCALE = ConstantDatas.LSCALE;

    public static readonly int[] SKILL_HASHS = ConstantDatas.SKILL_HASHS;
    public static readonly int HURT_HASH = ConstantDatas.HURT_HASH;
    public static readonly int IDLE_HASH = ConstantDatas.IDLE_HASH;
}
