/// <summary>How an element gives way to a notch.</summary>
public enum adjusetype
{
    Size = 1,
    Center = 2,
    Stretch = 3,
    Left = 4,
    Right = 5,
}
