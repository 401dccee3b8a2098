/*
 * Runs the platform layer against a DesktopHost and checks what scripts would hear of it. Messages
 * reach the events list through Messenger.luaCallback, and because the host answers in a later
 * frame, tests make a request and then read NewsOfNextFrame. The SDK factory, the host activity
 * and the script callback are static state, so the constructor sets them up and Dispose resets the
 * factory and the host. Other tests replace the host with a Recorder, listen for the commands
 * bound for the server, or call the whole request surface by reflection.
 */
using Engine;
using ProtoCmd;
using Scripting;
using Xunit;

public class PlatformTests : CommonTest
{
    readonly List<string> events = [];
    /// <summary>
    /// The host keeps working from this same dictionary, so a test that removes the account changes
    /// what the next login finds. The key with three n's has to stay as it is spelled: the channel
    /// test expects its value b at the end of biPf.
    /// </summary>
    readonly Dictionary<string, string> settings = new() { ["account"] = "demo", ["SdkbiChannnel"] = "b" };

    public PlatformTests()
    {
        SDKFactory.Reset();
        Host.Activity = new DesktopHost(settings);
        Messenger.luaCallback = (name, args) =>
        {
            events.Add(string.Join(' ', [name, .. args]));
            return null;
        };
    }

    public override void Dispose()
    {
        SDKFactory.Reset();
        Host.Activity = null;
        base.Dispose();
    }

    /// <summary>
    /// Returns the live list and not a copy, so the result has to be compared before the next call
    /// empties it. Events raised before the call are dropped, which shows that the expected ones
    /// came with the frame.
    /// </summary>
    List<string> NewsOfNextFrame()
    {
        events.Clear();
        World.Step(0.1f);
        return events;
    }

    [Fact]
    public void The_services_are_ready_in_a_later_frame_and_know_the_account_after_the_login()
    {
        // USE_SDK is false only until getInterface is first read, so this check has to come before
        // that.
        Assert.False(SDKFactory.USE_SDK);
        var sdk = SDKFactory.getInterface;
        Assert.True(SDKFactory.USE_SDK && SDKFactory.ANDROID_DISTRIBUTION && !SDKFactory.ANDROID_DEVELOP);
        // The second call must add nothing: the next frame brings one pair of ready events, not
        // two.
        sdk.Init();
        sdk.Init();
        Assert.Empty(events);
        Assert.Equal(["sdk.init.ready", """sdk.init.ready.bi.channel {"biChannel":"pc"}"""], NewsOfNextFrame());
        Assert.Single(Scenes.Roots, root => root.Name == "sdkconnector");

        // Constructed only for its effect on the messages that follow; the instance itself is not
        // needed.
        _ = new TradeUserCmdProcessor();
        Messenger.Broadcast("do.lua.login.event");
        Assert.Equal(["sdk.login.success demo"], NewsOfNextFrame());
        Assert.Equal(("demo", true), (sdk.loginUin, sdk.extraInfo != ""));
        // With the account already logged in, the event arrives within the broadcast and needs no
        // frame. Contains compares whole entries, so an entry "do.lua.login.event" would not
        // satisfy it.
        Messenger.Broadcast("do.lua.login.event");
        Assert.Contains("do.lua.login", events);

        sdk.Logout(0);
        Assert.False(sdk.IsLogined());
        Assert.Equal(["switch.accout False"], NewsOfNextFrame());
        // Without a configured account the login fails, until a script stores one under the same
        // key.
        settings.Remove("account");
        sdk.Login(0);
        Assert.StartsWith("sdk.login.failed ", Assert.Single(NewsOfNextFrame()));
        LuaUtil.SetString("account", "typed");
        sdk.Login(0);
        Assert.Equal(["sdk.login.success typed"], NewsOfNextFrame());
        // The account name reaches the scripts but must not appear in the log.
        Assert.DoesNotContain(log, line => line.Contains("demo"));
    }

    /// <summary>
    /// Writes a call down as one text with its arguments split by bars. A null argument shows as
    /// "none", so it can be told from an empty text.
    /// </summary>
    sealed class Recorder : IHostActivity
    {
        public readonly List<string> Calls = [];

        public object? Call(string name, object?[] args)
        {
            Calls.Add(string.Join('|', [name, .. args.Select(a => a ?? "none")]));
            return null;
        }
    }

    /// <summary>
    /// Fractions of a hundredth are rounded up: 0.014 is 1.4 hundredths and becomes 2. The nearest
    /// float to 64.8 is slightly above it, about 64.800003, so plain rounding up would give 6481
    /// where 6480 is due.
    /// </summary>
    [Theory]
    [InlineData(6, 1, 600)]
    [InlineData(64.8f, 1, 6480)]
    [InlineData(0.1f, 3, 30)]
    [InlineData(0.014f, 1, 2)]
    public void A_payment_is_handed_over_in_hundredths(float price, int count, int amount)
    {
        var host = new Recorder();
        Host.Activity = host;
        SDKFactory.getInterface.Pay("bill", "product", "name", price, count, "", []);
        Assert.Equal([$"SdkPay|name|{amount}|bill|product"], host.Calls);
    }

    [Fact]
    public void Purchases_go_from_script_tables_to_the_server_and_never_succeed_here()
    {
        ExpectError("'seven'");
        _ = new TradeUserCmdProcessor();
        var sent = new List<stMobileChargeBeginUserCmd>();
        // Catches the commands on their way to the server, so no connection is needed. The cast
        // makes a command of another kind fail.
        Messenger.AddListener<BaseCmd>("server.send.cmd", cmd => sent.Add((stMobileChargeBeginUserCmd)cmd));
        using var lua = new LuaHost();
        LuaTableRef Table(string code) => (LuaTableRef)lua.Run("return " + code)![0]!;

        Messenger.Broadcast("trade.do.pay", 1001u, 2u, 600u);
        // The text '7' is read as a number, the missing price becomes 0 and "from" arrives as the
        // window. The next table has no readable number and must yield one error and no command.
        Messenger.Broadcast("trade.lua.pay", Table("{ objid = '7', num = 3, from = 'shop' }"));
        Messenger.Broadcast("trade.lua.pay", Table("{ objid = 'seven' }"));
        Assert.Equal([(1001u, 2u, 600u, ""), (7u, 3u, 0u, "shop")], sent.Select(cmd => (cmd.objid, cmd.num, cmd.price, cmd.window)));
        Assert.StartsWith("broadcast error:", Assert.Single(ErrorTexts));

        SDKFactory.getInterface.Init();
        // Lets the ready events of Init go by, so that the next frame holds only the answer to the
        // payment.
        NewsOfNextFrame();
        Messenger.Broadcast("trade.lua.sdk.pay", Table("{ billno = 'B1', product = 'p', name = 'n', price = 6, num = 1 }"));
        Assert.Equal(["trade.pay.sdk.failed"], NewsOfNextFrame());
        AndroidUtil.Sharetolvak("title", "text", "address");
        Assert.Equal(["tolvak_share_back -2"], NewsOfNextFrame());
    }

    [Theory]
    [InlineData("LoginResultChangeOk", "a", "sdk.login.success a")]
    [InlineData("PayResultSuccess", "r", "trade.pay.sdk.success r")]
    [InlineData("shareCallback", "errcode_success", "tolvak_share_back 0")]
    [InlineData("shareCallback", "", "tolvak_share_back -2")]
    [InlineData("PauseExit", null, null)]
    public void News_of_the_host_become_events(string message, string? text, string? told)
    {
        // The object's name has to match the target given to Host.Post, since that is how the
        // message finds its Connector.
        new GameObject("sdkconnector").AddComponent<Connector>();
        Host.Post("sdkconnector", message, text);
        Assert.Equal(told == null ? [] : [told], NewsOfNextFrame());
    }

    [Fact]
    public void The_desktop_answers_every_request_and_refuses_wrong_ones()
    {
        var sdk = SDKFactory.getInterface;
        // The values do not matter; a getter that throws fails the test.
        foreach (var property in typeof(ISDKInterface).GetProperties())
            property.GetValue(sdk);
        // Goes through the public methods by reflection, so a new request is covered without being
        // listed here. An unknown request name or an argument of the wrong type makes the desktop
        // host throw, as the last two checks show, and that would fail the loop.
        foreach (
            var request in typeof(AndroidUtil)
                .GetMethods()
                .Concat(typeof(VesmarGame).GetMethods())
                .Where(m => m.DeclaringType != typeof(object))
        )
        {
            // left out: pictures ask the player, DoPlatformGameWeb fails on every platform, and copying writes the clipboard
            if (
                request.Name
                is "TakePhoto_getPhoto"
                    or "OpenCamera"
                    or "OpenPhoto"
                    or "DoPlatformGameWeb"
                    or "CopyLabelText"
                    or "CopyLableText"
            )
                continue;
            // Texts become "x", object arrays null, and other types their default, such as 0 or
            // false. A parameter of a class without a parameterless constructor would make
            // CreateInstance throw.
            object?[] args =
            [
                .. request
                    .GetParameters()
                    .Select(p =>
                        p.ParameterType == typeof(string) ? "x"
                        : p.ParameterType == typeof(object[]) ? null
                        : Activator.CreateInstance(p.ParameterType)
                    ),
            ];
            request.Invoke(request.IsStatic ? null : sdk, args);
        }
        Assert.Throws<MissingMethodException>(() => Host.Call("SdkFly"));
        Assert.Throws<ArgumentException>(() => Host.Call("SdkLogin", "text"));
    }

    [Fact]
    public void Channel_identity_and_packaged_files()
    {
        ChannelConstant.extraChannel = "";
        Assert.Equal(ChannelConstant.pf + "-b", ChannelConstant.biPf);
        ChannelConstant.extraChannel = "X";
        Assert.Equal(ChannelConstant.pf + "-b_X", ChannelConstant.biPf);
        // The field is static and would otherwise keep "X" for later tests.
        ChannelConstant.extraChannel = "";

        Folders.Streaming = Folder + "/package";
        Directory.CreateDirectory(Folder + "/package/lua");
        File.WriteAllText(Folder + "/package/lua/a", "in");
        File.WriteAllText(Folder + "/secret", "out");
        Assert.Equal("in"u8, AndroidUtil.ReadAssetFile("lua/a")!);
        // An address inside a package counts from behind "!assets/", so it names the same file as
        // "lua/a".
        Assert.Equal("in"u8, AndroidUtil.ReadAssetFile("file:///base.apk!assets/lua/a")!);
        // The file does exist one folder above the package, so null here means that the path was
        // refused and not that nothing was found.
        Assert.Null(AndroidUtil.ReadAssetFile("../secret"));
        Assert.Null(AndroidUtil.ReadAssetFile("lua/b"));
    }
}
