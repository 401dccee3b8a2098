using ZXing;

namespace Engine.Tests;

public class OptionalDeviceTests : WorldTest
{
    [Theory]
    [InlineData("yanhui")]
    [InlineData("雁回关 https://example.org/?a=1&b=2")]
    public void A_code_in_a_texture_is_read(string text)
    {
        var code = new BarcodeWriterGeneric
        {
            Format = BarcodeFormat.QR_CODE,
            Options = new ZXing.QrCode.QrCodeEncodingOptions
            {
                Width = 160,
                Height = 160,
                CharacterSet = "UTF-8",
            },
        }.Encode(text);
        var picture = new Texture2D(code.Width, code.Height);
        for (int y = 0; y < code.Height; y++)
        for (int x = 0; x < code.Width; x++)
            picture.SetPixel(x, code.Height - 1 - y, code[x, y] ? Color.Black : Color.White);

        Assert.Equal(text, QrCode.Read(picture.GetPixels(0, 0, picture.Width, picture.Height), picture.Width, picture.Height));
        Assert.Null(QrCode.Read(new byte[40 * 40 * 4], 40, 40));
    }

    [Fact]
    public void Absent_devices_say_so()
    {
        string? answer = null;
        VoiceMessages.Service.Initialise("1", "", a => answer = a);
        Assert.Null(answer);
        World.Step(0.1f);
        Assert.Contains("\"result\":1", answer);
        Assert.Null(WebCamera.Open(WebCamera.List.Count, 600, 600, 15));
    }
}
