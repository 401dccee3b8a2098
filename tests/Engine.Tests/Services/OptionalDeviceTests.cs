/*
 * Checks reading QR codes from raw pictures, and what callers are told where no voice service or
 * camera answers. The codes are made with ZXing and painted into a byte array, so no image is
 * needed.
 */
using ZXing;

namespace Engine.Tests;

public class OptionalDeviceTests : WorldTest
{
    [Theory]
    [InlineData("yanhui", "UTF-8", 160, 160, 1)]
    [InlineData("雁回关 https://example.org/?a=1&b=2", "UTF-8", 160, 160, 1)]
    [InlineData("日本語", "Shift_JIS", 160, 160, 1)] // Kanji mode
    [InlineData("a code in a large photo", "UTF-8", 4100, 4100, 25)]
    [InlineData("a small code in a long notice", "UTF-8", 1080, 5000, 1)]
    public void A_code_in_a_texture_is_read(string text, string charset, int width, int height, int size)
    {
        var code = new BarcodeWriterGeneric
        {
            Format = BarcodeFormat.QR_CODE,
            Options = new ZXing.QrCode.QrCodeEncodingOptions
            {
                Width = 160,
                Height = 160,
                CharacterSet = charset,
            },
        }.Encode(text);
        // Four bytes a pixel. What the code does not cover stays zero, as dark as its modules.
        var picture = new byte[width * height * 4];
        for (int y = 0; y < code.Height * size; y++)
        for (int x = 0; x < code.Width * size; x++)
            picture.AsSpan(4 * ((height - 1 - y) * width + x), 4).Fill((byte)(code[x / size, y / size] ? 0 : 255));

        Assert.Equal(text, QrCode.Read(picture, width, height));
        Assert.Null(QrCode.Read(new byte[40 * 40 * 4], 40, 40));
    }

    [Fact]
    public void Absent_devices_say_so()
    {
        string? answer = null;
        VoiceMessages.Service.Initialise("1", "", a => answer = a);
        // The answer waits for the next frame and does not come within the call.
        Assert.Null(answer);
        World.Step(0.1f);
        Assert.Contains("\"result\":1", answer);
        // Count is one past the last valid index.
        Assert.Null(WebCamera.Open(WebCamera.List.Count, 600, 600, 15));
    }
}
