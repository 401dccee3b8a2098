/*
 * Plays whole logins, losses and reconnects through ServerHandler and LoginHandler, with one
 * GamePeer as the login server and another as the gateway. Messenger carries the tests' requests
 * in, and its notices are collected in events, while log lines tell how far the client has come.
 * Nothing queued is handled and no timer fires unless Frame runs, so tests either wait with Until
 * and Settle or hold frames back on purpose. Most tests begin with login.start and EnterGateway,
 * which leaves an empty log. The socket's own threads run in real time, which is why waits for
 * them use real timeouts.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Common;
using Engine;
using ProtoCmd;
using Scripting;
using Xunit;

/// <summary>The connection manager against a peer on the loopback address, with frames and time driven by hand.</summary>
public class ConnectionTests : CommonTest
{
    readonly Context context = new();
    readonly ServerHandler server;
    readonly LoginHandler login;
    readonly ParamConfig config;
    readonly List<string> events = [];
    /// <summary>
    /// The peers are not readonly because the login test replaces them with peers that have a key.
    /// Success reads the gateway's port on each call and so follows the change.
    /// </summary>
    GamePeer loginServer = new();
    GamePeer gateway = new();

    public ConnectionTests()
    {
        GameConfig.key = null;
        context.Bind<IDataRepository>(() => new DataRepository());
        context.Bind<ServerHandler>();
        context.Bind<LoginHandler>();
        server = context.Get<ServerHandler>();
        login = context.Get<LoginHandler>();
        config = context.Get<IDataRepository>().paramConfig;
        config.server = "127.0.0.1";
        config.port = loginServer.Port;
        config.sendpxr = false;

        Messenger.AddListener<int>(ServerHandler.RECONNECTING, count => events.Add("reconnecting " + count));
        Messenger.AddListener(ServerHandler.RECONNECT_SUCCESS, () => events.Add("connected again"));
        Messenger.AddListener<bool>("switch.accout", sdk => events.Add("restart " + sdk));
        Messenger.AddListener<string>(
            "LOG_UPDATE",
            line =>
            {
                // The receiving thread logs too, so each access to the log takes this lock.
                lock (log)
                    log.Add(line);
            }
        );
        Frame();
    }

    /// <summary>
    /// Some tests have disposed a peer by themselves before this runs, so disposing a GamePeer
    /// twice has to work.
    /// </summary>
    public override void Dispose()
    {
        server.Dispose();
        loginServer.Dispose();
        gateway.Dispose();
        base.Dispose();
    }

    void Frame(int milliseconds = 1)
    {
        // The clock moves first, then commands are handled, then timers run. A command that
        // arrived in time is therefore handled before a timer that falls due in the same frame.
        clock.Advance(milliseconds);
        server.dispatchCmd();
        TimerManager2.Tick();
    }

    /// <summary>
    /// Runs frames until the condition holds. However long the peer takes, no timer for reconnecting becomes due: the clock slows down.
    /// </summary>
    void Until(Func<bool> done)
    {
        // The limit of 60 seconds is real time, because the game's clock moves only as far as
        // Frame pushes it.
        long start = Stopwatch.GetTimestamp();
        for (int frames = 0; !done(); frames++)
        {
            if (Stopwatch.GetElapsedTime(start).TotalSeconds > 60)
                throw new TimeoutException(string.Join(", ", events));
            Thread.Sleep(1);
            // After 1000 frames only every 50th moves the clock. 3000 frames thus pass 1000 + 40 =
            // 1040 ms of game time, well below the shortest reconnect delay of 3000.
            Frame(frames < 1000 || frames % 50 == 0 ? 1 : 0);
        }
    }

    /// <summary>Runs enough frames for what the peer has just done to arrive and be handled.</summary>
    void Settle()
    {
        // This passes 50 ms of game time as well, which tests that stop just short of a timer have
        // to leave room for.
        for (int i = 0; i < 50; i++)
        {
            Thread.Sleep(1);
            Frame();
        }
    }

    bool Logged(string part)
    {
        lock (log)
            return log.Exists(line => line.Contains(part));
    }

    void Forget()
    {
        // Logged searches the whole log, so a line from an earlier step would end the next wait
        // too early unless it is cleared.
        lock (log)
            log.Clear();
    }

    GamePeer.Line Connect(GamePeer peer)
    {
        // The client connects only while frames run, so they have to run before Next takes the
        // connection out of Lines.
        Until(() => peer.Lines.Count > 0);
        return peer.Next();
    }

    /// <summary>Goes through the login server to the gateway, and returns the gateway's connection.</summary>
    GamePeer.Line EnterGateway()
    {
        GamePeer.Line line = Connect(loginServer);
        line.Expect<stUserVerifyVerCmd>();
        // The login server answers only after the client has logged its request, as the order of a
        // real login demands.
        Until(() => Logged("Sdk stMobileLoginUserCmd"));
        line.Send(Success());
        line = Connect(gateway);
        line.Expect<stUserVerifyVerCmd>();
        line.Expect<stPasswdLogonUserCmd>();
        // Late lines of the login have to arrive before the log is cleared. Otherwise a test that
        // waits for "recvThread end" could take the login connection's end for the gateway's.
        Settle();
        Forget();
        return line;
    }

    stServerReturnLoginSuccessCmd Success() =>
        new()
        {
            zone = "7",
            accName = "lin.ze.private",
            loginTempID = 990099,
            pstrIP = "127.0.0.1",
            wdPort = (uint)gateway.Port,
            key = "session-key",
        };

    [Theory]
    [InlineData(null, false)]
    [InlineData("cipher", true)]
    public void Login_goes_from_the_login_server_to_the_gateway(string? key, bool forward)
    {
        using GamePeer first = loginServer = new(key);
        using GamePeer second = gateway = new(key);
        // The client's key has to match the peers' and be set before the login starts.
        GameConfig.key = key;
        config.port = first.Port;
        config.sendpxr = forward;
        // The characters & and = would split the query into an extra parameter, and the last one
        // is not ASCII. All three must arrive percent-encoded.
        config.zone = "7&x=区";
        login.start();
        Messenger.Broadcast<BaseCmd>(ServerHandler.SEND_CMD, new stLoginSelectUserCmd()); // queued: there is no connection yet

        GamePeer.Line line = Connect(first);
        Assert.Equal(1u, line.Expect<stUserVerifyVerCmd>().version);
        // The command queued before the connection existed goes out after the version and ahead of
        // the login request.
        line.Expect<stLoginSelectUserCmd>();
        Until(() => Logged("Sdk stMobileLoginUserCmd"));
        stMobileLoginUserCmd request = line.Expect<stMobileLoginUserCmd>();
        string query = Encoding.UTF8.GetString(request.str!);
        Assert.Equal((uint)request.str!.Length, request.size);
        Assert.StartsWith("Zone=7%26x%3D%E5%8C%BA&channelid=", query);
        Assert.Equal(
            "Zone channelid Pf Bipf Uin SessionId phone_version affiliate udid biChannel gtid issupportrealname realname adult age realnamename currency language",
            string.Join(' ', query.Split('&').Take(18).Select(p => p[..p.IndexOf('=')]))
        );

        line.Send(Success());
        GamePeer.Line game = Connect(second);
        game.Expect<stUserVerifyVerCmd>();
        stPasswdLogonUserCmd logon = game.Expect<stPasswdLogonUserCmd>();
        Assert.Equal((990099u, "7", "lin.ze.private", "session-key"), (logon.loginTempID, logon.zone, logon.pstrName, logon.pstrPassword));
        Assert.InRange(logon.dwTimestamp, 1u, uint.MaxValue - 1);
        // Both connections carry the same header, with the login server's port, even the one that
        // leads to the gateway.
        string header = forward ? $"pxr_l7_forward\r\nHost:127.0.0.1:{first.Port}\r\n\r\n" : "";
        Assert.Equal((header, header), (line.Header, game.Header));
        Assert.True(login.IsLogined);
        Assert.Equal(["connected again"], events);
        Settle();
        // The session key, the account name and the temporary id must not reach the log. Settle
        // lets late lines in before the check.
        lock (log)
            Assert.DoesNotContain(log, l => l.Contains("session-key") || l.Contains("lin.ze") || l.Contains(logon.loginTempID + ","));
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(2, false)]
    [InlineData(4, true)]
    public void A_kicked_out_player_stays_out_until_a_script_asks_for_the_way_back(uint reason, bool comesBack)
    {
        if (reason == 0)
            ExpectError("failed to found UIRoot"); // for the message box that tells the player
        login.start();
        GamePeer.Line game = EnterGateway();
        Messenger.Broadcast(SocketEventType.SERVER_CONNECT_SUCCESS);
        // The many commands keep the kick-out waiting in the queue while the connection already
        // closes behind it. The loss must not overtake the kick-out and start a reconnect.
        for (int i = 0; i < 20_000; i++)
            game.Send(new stGateReturnLoginFailedCmd());
        game.Send(new stKickOutUserCmd { reason = reason });
        game.Close();
        Until(() => Logged("be kickout"));
        if (comesBack)
            Until(() => events.Contains("reconnecting 0"));
        Settle();
        // 20 seconds exceed the longest reconnect delay in these tests, 10 seconds, so a reconnect
        // that was still planned would show up here.
        Frame(20_000);
        Settle();
        Assert.Equal(comesBack, events.Contains("reconnecting 0"));
        if (comesBack)
            return;
        // An explicit request lifts the kick-out, and the whole login is then gone through again.
        Messenger.Broadcast(ServerHandler.DO_RECONNECT);
        EnterGateway();
        Assert.Contains("reconnecting 0", events);
    }

    [Fact]
    public void Commands_get_5_ms_a_frame_and_a_lost_connection_waits_for_the_last_of_them()
    {
        login.start();
        GamePeer.Line game = EnterGateway();
        Messenger.Broadcast(SocketEventType.SERVER_CONNECT_SUCCESS);
        for (int i = 0; i < 23; i++)
            game.Send(new stGateReturnLoginFailedCmd());
        game.Close();
        // No frame runs during this wait, so all 23 commands and the loss are queued before the
        // first one is handled.
        Assert.True(SpinWait.SpinUntil(() => Logged("recvThread end"), 60_000));

        int handled = 0;
        // Handling happens inside Frame, so moving the clock here makes each command cost 1 ms of
        // the frame's 5.
        LoggerHelper.testDebugLog += (line, _) =>
        {
            if (!line.Contains("gate login failed"))
                return;
            handled++;
            clock.Advance(1); // the time that handling one command takes
        };
        // Four frames handle 5 commands each and the fifth handles the last 3. The reconnect may
        // begin only in that fifth frame, so the check at the top of each round still has to find
        // none after 20.
        foreach (int expected in new[] { 5, 10, 15, 20, 23 })
        {
            Assert.DoesNotContain("reconnecting 0", events);
            Frame(33);
            Assert.Equal(expected, handled);
        }
        Assert.Contains("reconnecting 0", events);
    }

    [Fact]
    public void A_kick_out_that_was_not_handled_yet_still_counts()
    {
        ExpectError("failed to found UIRoot");
        login.start();
        GamePeer.Line game = EnterGateway();
        events.Clear();
        game.Send(new stKickOutUserCmd());
        game.Close();
        // Without frames the kick-out stays unhandled in the queue. The request below must find it
        // there and stay out, unlike a request made after the kick-out was handled.
        Assert.True(SpinWait.SpinUntil(() => Logged("recvThread end"), 60_000));
        Messenger.Broadcast(ServerHandler.DO_RECONNECT);
        Settle();
        Assert.Equal((0, 0), (events.Count, loginServer.Lines.Count));
    }

    [Fact]
    public void Closing_ends_every_way_back_until_somebody_asks_for_one()
    {
        login.start();
        GamePeer.Line game = EnterGateway();
        events.Clear();
        game.Close();
        Assert.True(SpinWait.SpinUntil(() => Logged("recvThread end"), 60_000)); // no frame has handled the lost connection yet
        // The loss is already noticed but not handled. Closing has to cancel it, so neither the
        // next frames nor 20 seconds of timers bring a reconnect.
        Messenger.Broadcast(NetEventType.TP_CLOSE_SOCKET);
        Settle();
        Frame(20_000);
        Settle();
        Assert.Empty(events);

        Messenger.Broadcast(ServerHandler.DO_RECONNECT);
        EnterGateway();
        Assert.Equal(["reconnecting 0", "connected again"], events);

        Messenger.Broadcast(ServerHandler.DISPOSE);
        // After DISPOSE even an explicit request does nothing: the two events stay the only ones
        // and no new connection arrives.
        Messenger.Broadcast(ServerHandler.DO_RECONNECT);
        Settle();
        Assert.Equal((2, 0), (events.Count, loginServer.Lines.Count));
    }

    [Fact]
    public void Script_listeners_stop_a_reconnect_by_closing_but_not_by_failing()
    {
        ExpectError("broken listener");
        LuaManager lua = new GameObject("gameroot").AddComponent<LuaManager>();
        // The global leave is nil at first, so each listener throws, and the login must go on
        // regardless. Once it is true, the same listeners close the socket from within the notice.
        lua.luaState!.Run(
            """
            for _, name in ipairs { "server.reconnecting", "server.reconnect.success", "login_connected" } do
              LuaMessenger.AddListener(name, function()
                if leave then LuaMessenger.Broadcast("net.closesocket") else error("broken listener") end
              end)
            end
            """,
            "=test"
        );
        login.start();
        EnterGateway();
        Messenger.Broadcast(ServerEventType.DO_RECONNECT);
        EnterGateway();
        Assert.Equal(["connected again", "reconnecting 0", "connected again"], events);

        lua.luaState.Run("leave = true", "=test");
        // Earlier logins have logged "start to login" too, so the log must be empty before the
        // check that no new one begins.
        Forget();
        Messenger.Broadcast(ServerEventType.DO_RECONNECT);
        Frame(20_000);
        Assert.False(Logged("start to login"));
    }

    [Fact]
    public void A_missing_gateway_is_asked_for_ever_more_slowly_and_then_given_up()
    {
        ExpectError("connect 127.0.0.1:");
        // The port stays known after this, so the login server keeps sending the client to a
        // gateway where nobody listens.
        gateway.Dispose();
        login.start();
        for (int failure = 1; failure <= 10; failure++)
        {
            GamePeer.Line line = Connect(loginServer);
            // Each round waits for the same log line, so the one from the round before has to go
            // first.
            Forget();
            line.Send(Success());
            Until(() => Logged("getway tcp close"));
            if (failure == 10)
                break;
            // The first two failures are followed by 3 seconds and later ones by 10. Frame and
            // Settle stop about 50 ms short of the delay, where no attempt may show, and the last
            // 100 ms go past it.
            int delay = failure > 2 ? 10_000 : 3000;
            Frame(delay - 100);
            Settle();
            Assert.Empty(loginServer.Lines);
            Frame(100);
        }
        Settle();
        Assert.Equal("restart False", events[^1]);
        Assert.Empty(loginServer.Lines);
    }

    [Fact]
    public void An_unreachable_login_server_is_given_up_after_ten_attempts()
    {
        ExpectError("connect 127.0.0.1:");
        loginServer.Dispose();
        login.start();
        // Each round passes 10 seconds, enough for one more attempt. The bound of 30 rounds ends
        // the loop if giving up never happens, and the comparison below then fails.
        for (int i = 0; i < 30 && !events.Contains("restart False"); i++)
        {
            Settle();
            Frame(10_000);
        }
        Assert.Equal([.. Enumerable.Range(1, 10).Select(i => "reconnecting " + i), "restart False"], events);
    }

    [Theory]
    [InlineData("05", true)]
    [InlineData("05000080", true)]
    [InlineData("0500008006", true)]
    [InlineData("0500008006012001", true)]
    [InlineData("010000800601", false)] // a frame without room for its command
    public void A_connection_that_ends_within_a_frame_is_made_again(string start, bool closes)
    {
        if (!closes)
            ExpectError("A frame is too short");
        login.start();
        GamePeer.Line game = EnterGateway();
        Messenger.Broadcast(SocketEventType.SERVER_CONNECT_SUCCESS);
        events.Clear();
        game.Send(Convert.FromHexString(start));
        // In the last case the peer keeps the connection open, so the new login proves that the
        // client itself left after the bad length.
        if (closes)
            game.Close();
        EnterGateway();
        Assert.Equal(["reconnecting 0", "connected again"], events);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_refused_login_is_repeated_silently_when_it_stands_in_a_queue(bool queueing)
    {
        login.start();
        // Twelve refusals are more than the ten failed attempts after which an unreachable server
        // is given up. A server that answers with a refusal must not lead to a restart.
        for (int i = 0; i < 12; i++)
        {
            GamePeer.Line line = Connect(loginServer);
            line.Send(new stServerReturnLoginFailedCmd { allNum = 500 });
            Until(() => Logged("login failed"));
            Forget();
            // The notice has to come after the refusal and before time moves on, so that the next
            // attempt counts as waiting in a queue and is not announced.
            if (queueing)
                Messenger.Broadcast(SocketEventType.SERVER_CONNECT_QUEUEING);
            Frame(10_000);
        }
        Assert.Equal(queueing ? 0 : 12, events.Count(e => e == "reconnecting 0"));
        Assert.DoesNotContain("restart False", events);
    }

    [Fact]
    public void Scripts_get_every_command_that_they_did_not_exclude()
    {
        LuaManager lua = new GameObject("gameroot").AddComponent<LuaManager>();
        // The excluded commands are given as category * 256 + number, here "6145,,3586" for 24/1
        // and 14/2. The empty entry between the commas must do no harm.
        lua.luaState!.Run(
            $$"""
            got = ""
            CmdHandler = { GetExcludeCmd = function() return "{{24 * 256 + 1}},,{{14 * 256
                + 2}}" end, OnRecvCmd = function(cmd, param, body) got = got .. cmd .. "/" .. param .. #body .. " " end }
            """,
            "=test"
        );
        login.start();
        GamePeer.Line game = EnterGateway();
        foreach ((uint category, uint number) in new[] { (24u, 1u), (14u, 1u), (14u, 2u), (1u, 6u) })
            game.Send(
                new ByteCmd
                {
                    cmdVal = category,
                    paramVal = number,
                    data = [0x18, 1],
                }
            );
        // Each entry is category/number followed directly by the body's length, so "14/12" means
        // 14/1 with 2 bytes. The other two of the four commands were excluded.
        Until(() => lua.luaState!.Run("return got", "=test")![0] is "14/12 1/62 ");
    }

    [Fact]
    public void Scripts_read_the_commands_that_they_have_asked_to_see()
    {
        LuaManager lua = new GameObject("gameroot").AddComponent<LuaManager>();
        login.start();
        GamePeer.Line game = EnterGateway();
        lua.luaState!.Run(
            """
            seen = {}
            LuaMessenger.AddListener("parse_chat", function(m) seen[#seen + 1] = m.dwType .. " " .. m.pstrChat end)
            LuaMessenger.Broadcast("socket.show.cmd.filter", { 14, 1, true })
            """,
            "=test"
        );
        game.Send(new stChannelChatUserCmd());
        // One command is reported twice, on arrival and when it is taken from the queue. Lua
        // numbers come back as doubles, so the pattern has to be 2.0 and not 2.
        Until(() => lua.luaState!.Run("return #seen", "=test")![0] is 2.0);
        Assert.Equal(
            "1 onRecvCmd:14,1,name:ByteCmd,queue len:0 1 ongetcmd:14,1,name:ByteCmd,queue len:0",
            lua.luaState!.Run("return table.concat(seen, ' ')", "=test")![0]
        );
    }

    /// <summary>Plays against the server that comes with the sample world, through the worst of its simulated faults.</summary>
    [Fact]
    public void The_sample_server_lets_a_player_in_again_and_again()
    {
        ExpectError("A frame is too short");
        AllowError("failed to found UIRoot"); // for the message box that reports the kick
        GameConfig.key = "cipher";
        using var sample = new SampleServer.GameServer(0, 0, GameConfig.key);
        sample.Start();
        config.port = sample.Login.Number;
        config.zone = "1";
        LuaManager lua = new GameObject("gameroot").AddComponent<LuaManager>();
        lua.luaState!.Run("""CmdHandler = { OnRecvCmd = function(cmd, param) last = cmd .. "/" .. param end }""", "=test");
        login.start();
        foreach (string mood in new[] { "split on", "badlength", "cut 5", "drop", "kick 0" })
        {
            // From the second round on, last still holds "3/255" from the round before, so only a
            // new login can end this wait.
            Until(() => lua.luaState!.Run("return last", "=test")![0] is "2/1" or "24/1");
            Messenger.Broadcast(SocketEventType.SERVER_CONNECT_SUCCESS);
            Messenger.Broadcast<BaseCmd>(ServerHandler.SEND_CMD, new stLoginSelectUserCmd { charNo = 7 });
            Until(() => lua.luaState!.Run("return last", "=test")![0] is "3/255");
            // Clearing right before the fault leaves only what the fault causes. After the final
            // kick nothing may follow, which the empty list at the end proves.
            events.Clear();
            sample.Switches.Set(mood);
            // Splitting alone ends no connection, so the client is told to reconnect. The moods
            // below are followed by a request that gives the server something to answer.
            if (mood == "split on")
                Messenger.Broadcast(ServerHandler.DO_RECONNECT);
            if (mood is "badlength" or "cut 5")
                Messenger.Broadcast<BaseCmd>(ServerHandler.SEND_CMD, new stRequestUserGameTimeTimerUserCmd());
        }
        Settle();
        Assert.Empty(events);
    }

    /// <summary>As when the computer changes its network, with a player who only watches and with one who acts.</summary>
    [Fact]
    public void A_line_that_is_cut_without_a_word_ends_and_a_quiet_one_stays()
    {
        (GameSocket socket, GamePeer.Line line)[] players = [Open(), Open(), Open()];
        (var watching, var acting, var quiet) = (players[0], players[1], players[2]);
        int[] closed = new int[3];
        for (int i = 0; i < 3; i++)
        {
            // A for loop has one variable for all its rounds, so without this copy each callback
            // would count at index 3, outside the array.
            int player = i;
            players[i].socket.OnClosed = _ => closed[player]++;
        }
        watching.line.Cut();
        acting.line.Cut();
        // The one who acts sends into a dead line, while the watching one sends nothing. Both have
        // to notice the end, each exactly once.
        acting.socket.sendCmd(new stRequestUserGameTimeTimerUserCmd());
        Assert.True(SpinWait.SpinUntil(() => closed[0] + closed[1] == 2, 60_000));

        // By now this line has been silent as long as the cut ones, yet it must still carry a
        // command and must not have closed.
        quiet.socket.sendCmd(new stRequestUserGameTimeTimerUserCmd());
        quiet.line.Expect<stRequestUserGameTimeTimerUserCmd>();
        Assert.Equal([1, 1, 0], closed);
        foreach (var player in players)
            player.socket.Dispose();
    }

    (GameSocket, GamePeer.Line) Open()
    {
        // The low patience lets cut lines end well within the 60 seconds. These sockets are used
        // directly, without ServerHandler, so no frames are needed.
        var socket = new GameSocket { Patience = 2 };
        socket.start("127.0.0.1", (uint)gateway.Port);
        return (socket, gateway.Next());
    }

    [Fact]
    public void A_command_that_a_script_fills_again_is_sent_as_it_was()
    {
        login.start();
        GamePeer.Line game = EnterGateway();
        // The same object is filled 200 times without a frame in between. If sending kept only a
        // reference, earlier commands would arrive with a later content.
        var cmd = new ByteCmd();
        for (uint version = 1; version <= 200; version++)
        {
            var message = new stUserVerifyVerCmd { version = version };
            (cmd.cmdVal, cmd.paramVal) = (message.cmdVal, message.paramVal);
            byte[] body = new byte[20];
            cmd.WriteBuffer(new LuaByteBufferRef(body[..message.Write(body)]));
            Messenger.Broadcast<BaseCmd>(ServerHandler.SEND_CMD, cmd);
        }
        for (uint version = 1; version <= 200; version++)
            Assert.Equal(version, game.Expect<stUserVerifyVerCmd>().version);
    }

    /// <summary>As for a player whose IPv6 is dead, or when one of several machines with one name is off.</summary>
    [Fact]
    public void A_server_is_entered_also_when_the_first_address_of_its_name_is_silent()
    {
        // a full queue of connections: the next ones get no answer at all
        using var silent = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        // Both addresses need the same port, because the name is resolved to two addresses but the
        // config holds one port.
        silent.Bind(new IPEndPoint(IPAddress.Parse("127.0.0.3"), loginServer.Port));
        silent.Listen(0);
        using var filler = new TcpClient("127.0.0.3", loginServer.Port);
        var system = HostNames.AskSystem;
        // The silent address comes first, so the login server is reached only if the client goes
        // on to the second. The lookup is static and is put back in the finally block.
        HostNames.AskSystem = _ => Task.FromResult<IPAddress[]>([IPAddress.Parse("127.0.0.3"), IPAddress.Loopback]);
        try
        {
            config.server = "game.example";
            login.start();
            bool isIn = SpinWait.SpinUntil(
                () =>
                {
                    Thread.Sleep(1);
                    Frame(20); // ten seconds of the game take less than one: who waits for the silent address never gets further
                    return loginServer.Lines.Count > 0;
                },
                30_000
            );
            Assert.True(isIn);
        }
        finally
        {
            HostNames.AskSystem = system;
        }
    }

    [Fact]
    public void The_gateway_has_ten_seconds_of_its_own_however_long_the_login_server_took()
    {
        login.start();
        GamePeer.Line line = Connect(loginServer);
        // 9 seconds here and 9 more at the gateway make 18. A limit of ten seconds shared by both
        // would end the login too early.
        Frame(9000);
        EnterSlowly(line);
    }

    /// <summary>Goes on to a gateway that says nothing, and checks that the login begins anew only after ten seconds there.</summary>
    void EnterSlowly(GamePeer.Line line)
    {
        line.Send(Success());
        Connect(gateway);
        // With Settle this is a little over 9 seconds, so the login must not have begun anew yet.
        // The next second goes past ten.
        Frame(9000);
        Settle();
        Assert.Empty(loginServer.Lines);
        Frame(1000);
        Connect(loginServer);
    }

    /// <summary>The server's places in the queue belong to the connection.</summary>
    [Fact]
    public void Who_waits_in_the_login_queue_keeps_the_connection_as_long_as_the_server_tells_the_place()
    {
        login.start();
        GamePeer.Line line = Connect(loginServer);
        // Ten rounds of 9 seconds keep one connection waiting for 90 seconds. Each notice has to
        // start the ten seconds afresh, or the second round would already end it.
        for (int i = 0; i < 10; i++)
        {
            Messenger.Broadcast(SocketEventType.SERVER_CONNECT_QUEUEING);
            Frame(9000);
        }
        Settle();
        Assert.False(line.IsClosed);
        EnterSlowly(line);
        Assert.DoesNotContain(events, e => e.StartsWith("reconnecting"));
    }

    [Fact]
    public void A_flood_of_commands_is_handled_whole_and_in_order()
    {
        login.start();
        GamePeer.Line game = EnterGateway();
        for (uint i = 0; i < 10_000; i++)
            game.Send(new stGateReturnLoginFailedCmd { byReturnCode = i });
        // The list is built inside the lock, because a lazy query would read the log after the
        // lock is released, while other threads may still write to it.
        List<string> Handled()
        {
            lock (log)
                return log.Where(l => l.Contains("byReturnCode:")).ToList();
        }
        Until(() => Handled().Count == 10_000);
        // Each command carries its own number, so comparing with 0 to 9999 finds lost, doubled and
        // swapped ones alike.
        Assert.Equal(Enumerable.Range(0, 10_000), Handled().Select(l => int.Parse(l.Split("byReturnCode:")[1].Split(' ')[0])));
    }

    [Fact]
    public void Reconnecting_leaves_no_threads_sockets_or_memory_behind()
    {
        login.start();
        EnterGateway();
        // The first 20 rounds let pools and caches grow before the measurement, so that only
        // growth per connection counts afterwards.
        Reconnect(20);
        var before = Held();
        Reconnect(200);
        // Threads and sockets may end a little later, so the check is repeated until it holds. 200
        // forgotten connections with two buffers of 64 KB would hold about 26 MB, far over the 4
        // MB allowed.
        Until(() =>
            Held() is var now && now.Threads < before.Threads + 30 && now.Files < before.Files + 30 && now.Bytes < before.Bytes + 4_000_000
        );
    }

    GamePeer.Line? last;

    void Reconnect(int times)
    {
        for (int i = 0; i < times; i++)
        {
            events.Clear();
            Messenger.Broadcast(ServerHandler.DO_RECONNECT);
            Until(() => events.Contains("connected again"));
            // close the peer's end of the connection that the client has left
            GamePeer.Line line = loginServer.Next();
            // The newest line is still in use by the client, and closing it would count as a loss
            // and start another reconnect. Each round therefore closes the line of the round
            // before.
            last?.Close();
            last = line;
        }
    }

    /// <summary>
    /// Returns what the process holds. A gateway connection has two buffers of 64 KB and more: 200 forgotten ones are seen at once.
    /// </summary>
    (int Threads, int Files, long Bytes) Held()
    {
        // The collected log lines would otherwise count as memory that the connections hold.
        lock (log)
            log.Clear();
        return (
            Process.GetCurrentProcess().Threads.Count,
            OperatingSystem.IsLinux() ? Directory.GetFiles("/proc/self/fd").Length : 0,
            GC.GetTotalMemory(true)
        );
    }
}
