/*
 * Tests the sources of the client's settings and two small pieces of state that hang on them: the
 * server clock and the permission to close the window. Settings are loaded in layers into
 * CustomConfig and reach GameConfig only through CopyValueToGameConfig.
 */
using System.Text.Json.Nodes;
using Engine;
using Xunit;

public sealed class SettingsTests : GameTest
{
    [Fact]
    public void The_players_own_values_win_over_the_servers_and_those_over_the_packaged()
    {
        // Valid JSON that is no object is refused.
        Assert.False(CustomConfig.LoadGameConfig("[1]"));
        Assert.True(CustomConfig.LoadGameConfig("""{"baseUrl":"http://a","srvListUrl":"http://packaged","biReportUrl":"http://bi"}"""));
        CustomConfig.LoadResConfig(
            (JsonObject)JsonNode.Parse("""{"resUrl":"http://res","uiUrl":"http://ui","ptid":7,"srvListUrl":"http://remote","snid":null}""")!
        );
        // The last of two equal keys wins, an empty value leaves the server's in force, "TRUE"
        // counts in any case, and "yes" leaves the setting null.
        CustomConfig.LoadConfig("""{"uiUrl":"http://first","uiUrl":"http://own","resUrl":"","showlog":"TRUE","debuglua":"yes"}""");
        CustomConfig.CopyValueToGameConfig();
        Assert.Equal(
            ("http://res", "http://own", "7", "http://remote", "0"),
            (GameConfig.resBaseUrl, GameConfig.dataBaseUrl, GameConfig.ptid, GameConfig.srvListUrl, GameConfig.downMax)
        );
        Assert.Equal((true, null), (CustomConfig.showlog, CustomConfig.debuglua));
        Assert.True(GameConfig.isOpenAllClickRecord);
    }

    [Fact]
    public void Server_settings_are_lines_of_key_and_value()
    {
        var login = new ParamConfig();
        // Blanks are trimmed, a line without "=" is skipped, and text after a second "=" is
        // dropped. The last port is no number, which leaves 0 instead of 9101.
        login.ReadServerCfg(" zone = 12 \r\nserver\nserver=a.example=b\nport=9101=1\nport=x");
        Assert.Equal(("12", "a.example", 0), (login.zone, login.server, login.port));
    }

    [Fact]
    public void The_server_clock_goes_on_while_the_game_stands_still()
    {
        var data = new DataRepository();
        data.setServerTime(1000);
        Time.Scale = 0;
        World.Step(2.5f);
        Time.Scale = 1;
        // From 1000, a step of 2.5 seconds leads to 1002.5, which is cut to 1002 whole seconds.
        Assert.Equal(1002, new DateTimeOffset(data.getServerTime()).ToUnixTimeSeconds());
    }

    /// <summary>The window stays open while files are being changed; otherwise scripts decide once they have set a callback.</summary>
    [Fact]
    public void The_window_closes_unless_there_is_a_reason()
    {
        Assert.True(WindowsStyle.WantsToQuit());
        GameConfig.invalidClose = true;
        Assert.False(WindowsStyle.WantsToQuit());
        GameConfig.invalidClose = false;
    }
}
