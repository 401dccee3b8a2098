/*
 * Collects captioned pictures in one bitmap, cell by cell from left to right and then downwards.
 * The bitmap gets its full size at the start, from the count and from whether a place is given.
 * Each call of Add scales a picture, or its part around the place, into the next cell. The bitmap
 * belongs to the sheet and goes with Dispose, so save it before that.
 */
using System.Numerics;
using Engine;
using SkiaSharp;

namespace Walks;

/// <summary>Pictures in rows of four, each with its time.</summary>
/// <param name="place">Screen point whose surroundings are shown at their true size; null shows the whole screen, smaller.</param>
sealed class StripSheet(int count, Vector2? place) : IDisposable
{
    const int Columns = 4;
    const int CellWidth = 480;
    const int Gap = 2;

    readonly int cellHeight = CellHeight(place);
    int added;

    public SKBitmap Picture { get; } = new(Math.Min(count, Columns) * CellWidth, (count + Columns - 1) / Columns * CellHeight(place));

    public void Add(SKBitmap window, string caption)
    {
        using var canvas = new SKCanvas(Picture);
        if (added == 0)
            canvas.Clear(SKColors.Black);
        // With six pictures, the sixth (added is 5) lands in column 1 of row 1, counted from zero.
        var cell = SKRect.Create(added % Columns * CellWidth, added / Columns * cellHeight, CellWidth - Gap, cellHeight - Gap);
        added++;
        using var image = SKImage.FromBitmap(window);
        canvas.DrawImage(image, Shown(window), cell, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));

        using var face = SKTypeface.FromFile(Font.SystemFile);
        using var font = new SKFont(face, 16);
        using var paint = new SKPaint { Color = SKColors.Black };
        canvas.DrawRect(cell.Left, cell.Top, 60, 22, paint);
        paint.Color = SKColors.White;
        canvas.DrawText(caption, cell.Left + 5, cell.Top + 17, SKTextAlign.Left, font, paint);
    }

    public void Dispose() => Picture.Dispose();

    static int CellHeight(Vector2? place) => place != null ? CellWidth * 3 / 4 : CellWidth * Screen.Height / Screen.Width;

    /// <summary>The part of the window's picture that a cell shows.</summary>
    SKRect Shown(SKBitmap window)
    {
        if (place is not { } center)
            return window.Info.Rect;
        float scale = window.Height / (float)Screen.Height;
        // Near a border the frame is pushed back inside: center.X 100 gives left 0, not -140.
        // Clamp throws if the screen is smaller than the frame.
        float left = Math.Clamp(center.X - CellWidth / 2, 0, Screen.Width - CellWidth);
        float top = Math.Clamp(Screen.Height - center.Y - cellHeight / 2, 0, Screen.Height - cellHeight);
        return SKRect.Create(left * scale, top * scale, CellWidth * scale, cellHeight * scale);
    }
}
