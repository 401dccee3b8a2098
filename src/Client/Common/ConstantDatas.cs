/// <summary>Measures of the battle view, and the animator states that all hero models share.</summary>
public static class ConstantDatas
{
    public const float GRID_SIZE = 0.32f;
    public const int GAP_X = 5;
    public const float GAP_Y = 5;
    public const int SCREEN_WIDTH = 50;
    public const float ASSAULT_SPEED = 38.4f;
    public const float SKILL_GAP = 3;
    public const float LSCALE = 0.001f;

    /// <summary>The frame around equipment.</summary>
    public const string BORDER_NAME = "zhuangbeikuang_0";

    /// <summary>The prefix of the names of hero models; a touch counts only on an object with such a name.</summary>
    public const string HERO_MODEL_NAME = "heroModel_";

    public static readonly int[] SKILL_HASHS = [.. Enumerable.Range(0, 6).Select(i => Animator.StringToHash("Base Layer.skill" + i))];
    public static readonly int HURT_HASH = Animator.StringToHash("Base Layer.hurt");
    public static readonly int IDLE_HASH = Animator.StringToHash("Base Layer.idle");
}
