using ZXing;
using ZXing.Common;

namespace Engine;

/// <summary>Reads QR codes out of pictures.</summary>
public static class QrCode
{
    /// <param name="rgba">Four bytes a pixel, bottom row first, as textures give them.</param>
    /// <returns>The text of the code; null when there is none. The picture may be turned.</returns>
    public static string? Read(byte[] rgba, int width, int height)
    {
        var upright = new byte[rgba.Length];
        int row = width * 4;
        for (int y = 0; y < height; y++)
            Array.Copy(rgba, y * row, upright, (height - 1 - y) * row, row);
        var reader = new BarcodeReaderGeneric
        {
            AutoRotate = true,
            Options = new DecodingOptions { TryHarder = true, PossibleFormats = [BarcodeFormat.QR_CODE] },
        };
        return reader.Decode(upright, width, height, RGBLuminanceSource.BitmapFormat.RGBA32)?.Text;
    }
}
