namespace SQLiteWrapper;

/// <summary>A column's value: a 32-bit integer, a double or a text. The type is not stored here but passed along with the value.</summary>
public readonly struct SQLiteVal
{
    readonly double number;
    readonly string? text;

    public SQLiteVal(int value) => number = value;

    public SQLiteVal(double value) => number = value;

    public SQLiteVal(string value) => text = value;

    public int Int => (int)number;
    public double Double => number;

    /// <summary>The value as text; numbers come in their general decimal form.</summary>
    public string Text => text ?? number.ToString("G15", System.Globalization.CultureInfo.InvariantCulture);
}
