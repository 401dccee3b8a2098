/*
 * Sends events between host and scripts and checks who hears them, in which order, and what a
 * failure costs. A host broadcast goes to the script listeners first and reaches the host's own
 * unless the last answer of the scripts is a value; a script's broadcast goes to host listeners
 * alone. Listeners may join, leave or broadcast again while an event is running, so the tests
 * cover changes and recursion in mid-call too.
 */
using Scripting;
using Xunit;

namespace Client.Tests.Script;

public class LuaMessengerTests : ScriptTest
{
    [Theory]
    [InlineData("return 5", "", "5 0")] // the last answer counts
    [InlineData("return 5", "return nil", "nil 1")] // an explicit nil replaces the 5, so the host's listener hears the event
    [InlineData("return false", "", "False 0")]
    [InlineData("", "", "nil 1")]
    public void ScriptsHearEventsFirstAndMayEndThem(string first, string second, string expected)
    {
        int heard = 0;
        Messenger.AddListener("e", (int v) => heard += v);
        Do($"LuaMessenger.AddListener('e', function(v) {first} end) LuaMessenger.AddListener('e', function(v) {second} end)");
        Messenger.Broadcast("e", 1);
        // Broadcast gives no answer, so the script callback is called once more to read it. Nobody
        // provides 'e2', so RequireValue yields null and ?? goes on to that call. heard is 1 only
        // if the host listener got the event.
        Assert.Equal(expected, $"{Messenger.RequireValue("e2") ?? LuaMessenger.onLuaCallback("e", [1]) ?? "nil"} {heard}");
    }

    [Fact]
    public void AFunctionListensOnceAndCanBeTakenBack()
    {
        ExpectError("handler is null");
        Do("n = 0 f = function() n = n + 1 end LuaMessenger.AddListener('e', f) LuaMessenger.AddListener('e', f)");
        Messenger.Broadcast("e");
        // The function written here is a different object from f, so the first removal finds
        // nothing and has to pass quietly.
        Do("LuaMessenger.RemoveListener('e', function() end) LuaMessenger.RemoveListener('e', f)");
        Messenger.Broadcast("e");
        Assert.Equal("1", Do("return n"));
        Do("LuaMessenger.RemoveListener('e', nil)");
        Assert.StartsWith("handler is null,eventType:e", Assert.Single(ErrorTexts));
    }

    /// <summary>A failing listener costs its line in the log: the others hear the event, the host's included, and the sender goes on.</summary>
    [Fact]
    public void AFailingListenerStopsNothing()
    {
        ExpectError("oops");
        Messenger.AddListener("e", () => Do("heard = heard .. 'host'"));
        Do(
            """
            heard = ''
            LuaMessenger.AddListener('e', function() error('oops') end)
            LuaMessenger.AddListener('e', function() heard = heard .. 'script ' end)
            LuaMessenger.AddListener('LOG_UPDATE', function() error('oops') end)
            """
        );
        Messenger.Broadcast("e");
        Assert.Equal("script host", Do("return heard"));
        Assert.StartsWith("broadcast error:e: test:2: oops", Assert.Single(ErrorTexts));
        // LoginLog raises LOG_UPDATE, whose script listener fails too: that is the second line
        // counted below. After Cleanup the last broadcast reaches no script and adds none.
        LuaUtil.LoginLog("still fine");
        LuaMessenger.Cleanup();
        Messenger.Broadcast("e");
        Assert.Null(Messenger.luaCallback);
        Assert.Equal(2, ErrorTexts.Count);
    }

    /// <summary>Many listeners leave while they are called, and make others come: none is passed over or called twice.</summary>
    [Fact]
    public void ListenersMayComeAndGoWhileTheyAreCalled()
    {
        // The listeners leave during the very loop that calls them, where an index left unadjusted
        // would skip the neighbour of a removed one.
        Do(
            """
            heard = {}
            for i = 1, 9 do
              local function once()
                heard[#heard + 1] = i
                LuaMessenger.RemoveListener('e', once)
                if i == 5 then LuaMessenger.AddListener('e', function() heard[#heard + 1] = 'new' end) end
              end
              LuaMessenger.AddListener('e', once)
            end
            """
        );
        Messenger.Broadcast("e");
        Messenger.Broadcast("e");
        // The listener added by number 5 is heard at the end of the same broadcast, and alone in
        // the second.
        Assert.Equal("1 2 3 4 5 6 7 8 9 new new", Do("return table.concat(heard, ' ')"));
    }

    /// <summary>Two listeners that each cause their own event anew must not double the calls from level to level.</summary>
    [Fact]
    public void ListenersThatCauseTheirOwnEventComeToAnEnd()
    {
        ExpectError("nested too deep");
        Messenger.AddListener("again", () => Messenger.Broadcast("e"));
        Do("n = 0 for i = 1, 2 do LuaMessenger.AddListener('e', function() n = n + 1 LuaMessenger.Broadcast('again') end) end");
        Messenger.Broadcast("e");
        // With two calls per level, branches that all ran on would double the count at each depth.
        // The upper bound shows that the depth limit ends the whole chain, the lower that some
        // nesting is allowed.
        Assert.InRange(int.Parse(Do("return n")), 10, 1000);
        // The nesting count must be back at its start here, or later calls would be refused as
        // well.
        Messenger.Broadcast("another");
        Assert.Equal("5", Do("return LuaUtil.Int('5')"));
    }

    /// <summary>
    /// Scripts know one kind of number; host listeners get the kind that they declare. Script listeners do not hear a script's broadcast.
    /// </summary>
    [Fact]
    public void ScriptBroadcastsFitTheirHostListeners()
    {
        ExpectError("Broadcast eventType:ints error:");
        var heard = new List<object?>();
        Messenger.AddListener("ints", (int a, uint b, float c) => heard.AddRange([a, b, c]));
        Messenger.AddListener("texts", (string a, bool b) => heard.AddRange([a, b]));
        Messenger.AddListener("table", (LuaTableRef t) => heard.Add(t.Get<int>("zid")));
        Messenger.AddListener("none", () => heard.Add("none"));
        Messenger.AddListener("optional", (string a, ShowDialogData? b) => heard.AddRange([a, b]));
        Messenger.AddListener("bytes", (byte[] b) => heard.Add(Convert.ToHexString(b)));
        Do(
            """
            LuaMessenger.AddListener('none', function() error('not for scripts') end)
            LuaMessenger.Broadcast('ints', { 1, 2, 3 })
            LuaMessenger.Broadcast('texts', { 'x', true })
            LuaMessenger.Broadcast('texts', { 5, false })
            LuaMessenger.Broadcast('table', { { zid = 4 } })
            LuaMessenger.Broadcast('none')
            LuaMessenger.Broadcast('optional', { 'y', nil })
            LuaMessenger.Broadcast('bytes', { '\255\0\128' })
            """
        );
        // The number 5 becomes "5" for a string parameter, the nil becomes null, and a Lua text
        // gives its raw bytes.
        Assert.Equal([1, 2u, 3f, "x", true, "5", false, 4, "none", "y", null, "FF0080"], heard);
        // Lua lists count from 1, so field '1' is the first argument.
        Do("LuaMessenger.Broadcast('ints', { 'x', 2, 3 })");
        Assert.StartsWith(
            "Broadcast eventType:ints error:field '1': number expected, got text\nin LuaMessenger.Broadcast\n",
            Assert.Single(ErrorTexts)
        );
        Assert.Contains("\ttest:1: in ", ErrorTexts[0]);
    }
}
