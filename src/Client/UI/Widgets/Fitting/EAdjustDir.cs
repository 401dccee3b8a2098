/// <summary>The side of the screen that an element is anchored to.</summary>
public enum EAdjustDir
{
    Left = 1,
    Right = 2,
}
