/*
 * Checks that JSON with unpaired surrogates is refused and that values can be read back as text.
 */
namespace Engine.Tests;

public class JsonTextTests
{
    [Theory]
    [InlineData("""{"a":"\ud800"}""")]
    [InlineData("""{"\udc00":1}""")]
    [InlineData("""{"a":[["x\ud800y"]]}""")]
    [InlineData("""{"a":[{"\ud800\ud800":1}]}""")]
    public void Half_a_surrogate_pair_is_no_JSON(string text)
    {
        Assert.Null(JsonText.ReadObject(text));
        Assert.Null(JsonText.ReadObject(System.Text.RegularExpressions.Regex.Unescape(text)));
    }

    [Fact]
    public void Values_keep_their_text_and_the_later_of_two_keys_counts_at_any_depth()
    {
        var table = JsonText.ReadObject("""{"pair":"\ud83d\ude00","n":1.50,"on":true,"none":null,"list":[{"k":1,"k":2}]}""")!;
        // The null prints as nothing, which leaves two spaces before the 2.
        Assert.Equal("😀 1.50 true  2", $"{table["pair"]} {table["n"]} {table["on"]} {table["none"]} {table["list"]![0]!["k"]}");
    }
}
