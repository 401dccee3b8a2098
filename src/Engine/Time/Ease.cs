/*
 * Numbers the eases so that Eases.Value can compute the shape from the id instead of looking it
 * up. From InSine on, each family takes three ids in a row: in, out, in-out.
 */
namespace Engine;

/// <summary>Ids of the eases, as templates and scripts store them.</summary>
public static class Ease
{
    /// <summary>
    /// Eases.Value treats this, and any id outside 1 to 31, as OutQuad.
    /// </summary>
    public const int Unset = 0;
    public const int Linear = 1;
    public const int InSine = 2;
    public const int OutSine = 3;
    public const int InOutSine = 4;
    public const int InQuad = 5;
    public const int OutQuad = 6;
    public const int InOutQuad = 7;
    public const int InCubic = 8;
    public const int OutCubic = 9;
    public const int InOutCubic = 10;
    public const int InQuart = 11;
    public const int OutQuart = 12;
    public const int InOutQuart = 13;
    public const int InQuint = 14;
    public const int OutQuint = 15;
    public const int InOutQuint = 16;
    public const int InExpo = 17;
    public const int OutExpo = 18;
    public const int InOutExpo = 19;
    public const int InCirc = 20;
    public const int OutCirc = 21;
    public const int InOutCirc = 22;
    public const int InElastic = 23;
    /// <summary>
    /// Worked through: 24 - 2 = 22, 22 / 3 = 7 is Elastic, and the remainder 1 means out.
    /// </summary>
    public const int OutElastic = 24;
    public const int InOutElastic = 25;
    public const int InBack = 26;
    public const int OutBack = 27;
    public const int InOutBack = 28;
    public const int InBounce = 29;
    public const int OutBounce = 30;
    public const int InOutBounce = 31;
}
