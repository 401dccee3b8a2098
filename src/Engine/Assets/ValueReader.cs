using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace Engine;

/// <summary>Turns the texts of content files into values: numbers, "1,2,3", "#rrggbbaa", names of enumerations, keys of curves.</summary>
internal static class ValueReader
{
    static readonly CultureInfo plain = CultureInfo.InvariantCulture;

    /// <summary>Parses a value. Returns false when the text is no such value, or the type cannot be written as text.</summary>
    public static bool TryRead(Type type, string text, [NotNullWhen(true)] out object? value)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        value = type switch
        {
            _ when type == typeof(string) => text,
            _ when type == typeof(bool) => bool.TryParse(text, out bool b) ? b : null,
            _ when type.IsEnum => Enum.TryParse(type, text, true, out object? e) ? e : null,
            _ when type == typeof(Color) => Color.TryParse(text, out var c) ? c : null,
            _ when type == typeof(Vector2) => Numbers(text, 2) is [var x, var y] ? new Vector2(x, y) : null,
            _ when type == typeof(Vector3) => Numbers(text, 3) is [var x, var y, var z] ? new Vector3(x, y, z) : null,
            _ when type == typeof(Vector4) => Numbers(text, 4) is [var x, var y, var z, var w] ? new Vector4(x, y, z, w) : null,
            _ when type == typeof(Quaternion) => Numbers(text, 3) is [var x, var y, var z] ? Rotations.Euler(x, y, z) : null,
            _ when type == typeof(Rect) => Numbers(text, 4) is [var x, var y, var w, var h] ? new Rect(x, y, w, h) : null,
            _ when type == typeof(Curve) => ReadCurve(text),
            _ when type.IsPrimitive => ReadNumber(type, text),
            _ => null,
        };
        return value != null;
    }

    /// <summary>Parses exactly <paramref name="count"/> numbers with commas between them; returns null for any other text.</summary>
    public static float[]? Numbers(ReadOnlySpan<char> text, int count)
    {
        var numbers = new float[count];
        int n = 0;
        foreach (var part in text.Split(','))
            if (n == count || !float.TryParse(text[part], NumberStyles.Float, plain, out numbers[n++]))
                return null;
        return n == count ? numbers : null;
    }

    /// <summary>
    /// Parses a curve of keys "time value" or "time value inTangent outTangent", one a line or with ";" between them; "loop" repeats the
    /// curve.
    /// </summary>
    public static Curve? ReadCurve(string text)
    {
        var curve = new Curve();
        foreach (string key in text.Split(['\n', ';'], StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            if (key == "loop")
            {
                curve.Before = curve.After = CurveWrap.Loop;
                continue;
            }
            string[] words = key.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
            var n = new float[words.Length];
            for (int i = 0; i < n.Length; i++)
                if (!float.TryParse(words[i], NumberStyles.Float, plain, out n[i]))
                    return null;
            if (n.Length == 2)
                curve.Add(n[0], n[1]);
            else if (n.Length == 4)
                curve.Add(new CurveKey(n[0], n[1], n[2], n[3]));
            else
                return null;
        }
        return curve;
    }

    static object? ReadNumber(Type type, string text)
    {
        if (type == typeof(float) || type == typeof(double))
            return double.TryParse(text, NumberStyles.Float, plain, out double real) ? Convert.ChangeType(real, type, plain) : null;
        try
        {
            return long.TryParse(text, NumberStyles.Integer, plain, out long whole) ? Convert.ChangeType(whole, type, plain) : null;
        }
        catch (Exception e) when (e is OverflowException or InvalidCastException)
        {
            return null;
        }
    }
}
