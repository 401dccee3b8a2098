/*
 * Broadcasts the messages that screens send and checks what follows: posts to a local FileServer
 * or further messages. The constructor points the static GameConfig addresses at that server and
 * starts the reporting, and Dispose clears them again. WaitForPost steps the game until a post has
 * arrived.
 */
using System.Net;
using System.Text;
using Engine;
using Xunit;

namespace Client.Tests.UI;

public sealed class ScreenEventTests : PanelTest
{
    readonly FileServer server = new();

    public ScreenEventTests()
    {
        layer.dataRepo = new DataRepository();
        GameConfig.srvListUrl = server.Address;
        GameConfig.errorAndImage = server.Address + "/report";
        LoggerHelper.StartPostReportData();
    }

    public override void Dispose()
    {
        // These are static and would outlive the test, so they are cleared before the server goes.
        GameConfig.srvListUrl = GameConfig.errorAndImage = null;
        server.Dispose();
        base.Dispose();
    }

    /// <summary>
    /// Returns the body of the first post to the path, so later ones to it are not looked at.
    /// </summary>
    string WaitForPost(string path)
    {
        StepUntil(() => server.Posted.Any(post => post.path == path));
        return Encoding.UTF8.GetString(server.Posted.First(post => post.path == path).body);
    }

    [Fact]
    public void A_problem_report_holds_the_latest_errors_newest_first_whatever_the_player_writes()
    {
        ExpectError("]: fault ", "the last & only");
        AllowError("labletips2.vaskel"); // the tip that thanks the player has no template here
        // With the one below, 10,051 errors are logged, of which the report holds 10,000.
        Parallel.For(0, 10_050, i => LoggerHelper.Error("fault " + i, false)); // any thread logs
        LoggerHelper.Error("the last & only", false);
        layer.dataRepo.paramConfig.uid = "a&b";
        Messenger.Broadcast("send.errordata", new byte[] { 250, 251, 252 });
        Messenger.Broadcast("send.errorbtnclick", "1+1=3 & 坏了");

        // Splits before decoding, so an escaped & or = within a value does no harm. The three
        // image bytes are "+vv8" in Base64, whose plus would decode to a space if it were not
        // escaped.
        var fields = WaitForPost("report").Split('&').Select(f => f.Split('=')).ToDictionary(f => f[0], f => WebUtility.UrlDecode(f[1]));
        Assert.Equal(["openid", "serverId", "content", "pn", "img"], fields.Keys);
        Assert.Equal(("-a&b", "+vv8"), (fields["openid"], fields["img"]));
        string[] content = fields["content"].Split("@@@@@");
        Assert.StartsWith("1+1=3 & 坏了,phone_type:", content[0]);
        string[] lines = content[1].Split('\n', StringSplitOptions.RemoveEmptyEntries);
        Assert.Equal(10_000, lines.Length);
        Assert.EndsWith("the last & only", lines[0]);
    }

    [Fact]
    public void A_suggestion_is_sent_as_the_script_wrote_it_without_a_wait()
    {
        // The first message finds the server away; the second must go out all the same.
        server.Away = true;
        Messenger.Broadcast("suggest.queries", "msg=更多 & more");
        server.Away = false;
        Messenger.Broadcast("suggest.queries", "msg=更多 & more");
        Assert.Equal("msg=更多 & more", WaitForPost("suggest.php"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Switching_the_account_without_a_publishers_login_starts_the_game_anew(bool logout)
    {
        var events = new List<string>();
        foreach (string name in new[] { "net.closesocket", "restart.game" })
            Messenger.AddListener(name, () => events.Add(name));
        Messenger.Broadcast("switch.accout", logout);
        Assert.Equal(["net.closesocket", "restart.game"], events);
    }
}
