using System.Text;
using ZXing;
using ZXing.Common;

namespace Engine;

/// <summary>Reads QR codes out of pictures.</summary>
public static class QrCode
{
    /// <summary>The longer side of the copy that is searched: a whole photo would take seconds.</summary>
    const int SearchedSide = 2000;

    /// <summary>The most pixels of the finer copy that is searched next: in a long notice, a small code needs all its pixels.</summary>
    const int MostPixels = 8_000_000;

    // codes in Kanji mode hold Shift JIS
    static QrCode() => Encoding.RegisterProvider(CodePagesEncodingProvider.Instance);

    /// <param name="rgba">Four bytes a pixel, bottom row first, as textures give them.</param>
    /// <returns>The text of the code; null when there is none. The picture may be turned.</returns>
    public static string? Read(byte[] rgba, int width, int height)
    {
        int coarse = (Math.Max(width, height) + SearchedSide - 1) / SearchedSide;
        int fine = (int)Math.Ceiling(Math.Sqrt((double)width * height / MostPixels));
        return Search(rgba, width, height, coarse) ?? (fine < coarse ? Search(rgba, width, height, fine) : null);
    }

    static string? Search(byte[] rgba, int width, int height, int factor)
    {
        int columns = width / factor;
        int rows = height / factor;
        var reader = new BarcodeReaderGeneric
        {
            AutoRotate = true,
            Options = new DecodingOptions { TryHarder = true, PossibleFormats = [BarcodeFormat.QR_CODE] },
        };
        byte[] grey = Shrink(rgba, width, factor, columns, rows);
        return reader.Decode(grey, columns, rows, RGBLuminanceSource.BitmapFormat.Gray8)?.Text;
    }

    /// <summary>Returns the brightness of each square of pixels, top row first.</summary>
    static byte[] Shrink(byte[] rgba, int width, int factor, int columns, int rows)
    {
        const int Weights = 4; // green counts twice, as the eye sees it
        var grey = new byte[columns * rows];
        for (int row = 0; row < rows; row++)
        for (int column = 0; column < columns; column++)
        {
            int sum = 0;
            for (int y = 0; y < factor; y++)
            {
                int at = 4 * ((row * factor + y) * width + column * factor);
                for (int x = 0; x < factor; x++, at += 4)
                    sum += rgba[at] + 2 * rgba[at + 1] + rgba[at + 2];
            }
            grey[(rows - 1 - row) * columns + column] = (byte)(sum / (Weights * factor * factor));
        }
        return grey;
    }
}
