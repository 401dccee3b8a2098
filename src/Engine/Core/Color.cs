/*
 * Holds a colour as floats whose range is not enforced, so products and byte arguments above 255
 * may leave 0 to 1; hex text is unpacked into bytes and enters through FromBytes, which divides by
 * 255.
 */
namespace Engine;

/// <summary>A colour of four floats, 0 to 1 in ordinary use.</summary>
[LuaValue("r", "g", "b", "a")]
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color Clear = new(0, 0, 0, 0);
    public static readonly Color Grey = new(0.5f, 0.5f, 0.5f);
    public static readonly Color Red = new(1, 0, 0);
    public static readonly Color Green = new(0, 1, 0);
    public static readonly Color Yellow = new(1, 0.92f, 0.016f);

    public static Color FromBytes(int r, int g, int b, int a = 255) => new(r / 255f, g / 255f, b / 255f, a / 255f);

    /// <summary>Parses "RRGGBB" or "RRGGBBAA", with or without "#".</summary>
    public static bool TryParse(ReadOnlySpan<char> hex, out Color color)
    {
        color = default;
        if (hex.StartsWith("#"))
            hex = hex[1..];
        // The hex style rules out signs, spaces and a 0x prefix; eight digits just fill the uint.
        if (hex.Length is not (6 or 8) || !uint.TryParse(hex, System.Globalization.NumberStyles.AllowHexSpecifier, null, out uint v))
            return false;
        // Six digits carry no alpha, so they move up one byte and get 255, opaque: FF8000 becomes
        // FF8000FF, read as 255, 128, 0, 255.
        if (hex.Length == 6)
            v = v << 8 | 0xff;
        color = FromBytes((int)(v >> 24), (int)(v >> 16 & 255), (int)(v >> 8 & 255), (int)(v & 255));
        return true;
    }

    public Color WithAlpha(float a) => this with { A = a };

    /// <summary>Interpolates between two colours; <paramref name="t"/> is clamped to 0..1.</summary>
    public static Color Lerp(Color a, Color b, float t)
    {
        t = Math.Clamp(t, 0, 1);
        // Alpha does not weight the other channels: R from 0.2 to 0.6 at 0.25 gives 0.3.
        return new(a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t, a.A + (b.A - a.A) * t);
    }

    /// <summary>
    /// White leaves a colour unchanged; alphas multiply too, so 0.5 by 0.5 gives 0.25.
    /// </summary>
    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    public Vector4 ToVector() => new(R, G, B, A);
}
