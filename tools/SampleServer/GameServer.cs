/*
 * Accepts clients on a login port and a gateway port and answers each message through a table
 * keyed by its two command numbers. The constructor fills the table and connects the switches,
 * Start opens the ports, and Serve runs each connection, whose messages reach their handlers
 * through Answer. A login yields a ticket; the client redeems it at the gateway, which ties
 * account and zone to the peer before characters are listed, created or selected. Connections
 * share the peers, characters and tickets, and code that changes one of these collections locks
 * it.
 */
using System.Text;
using ProtoCmd;

namespace SampleServer;

/// <summary>
/// Login server and gateway of the sample world. It replays prepared answers and computes nothing; what it knows of a player lasts as
/// long as the program.
/// </summary>
public sealed partial class GameServer : IDisposable
{
    public Switches Switches { get; } = new();
    public Port Login { get; }
    public Port Gateway { get; }

    /// <summary>The clock for all times and delays of the server; a walk hands over its own.</summary>
    public TimeProvider Clock { get; init; } = TimeProvider.System;

    /// <summary>Raised with a line about each thing that happened, for people and tests.</summary>
    public event Action<string>? Told;

    readonly string? key;
    /// <summary>
    /// Gateway connections only; a kick or drop does not touch clients that are still at the login
    /// port.
    /// </summary>
    readonly List<Peer> peers = [];
    /// <summary>
    /// Keyed by account and zone, as in "demo@1"; CharactersOf makes an entry when it is first
    /// asked for.
    /// </summary>
    readonly Dictionary<string, List<SelectUserInfo>> characters = [];
    readonly Dictionary<(uint, uint), Action<Peer, ByteCmd>> answers = [];
    /// <summary>
    /// Logins not yet redeemed at the gateway. Each ticket serves for one attempt.
    /// </summary>
    readonly Dictionary<uint, (string Account, string Zone)> tickets = [];
    uint lastTicket = 1000;
    /// <summary>
    /// The last id given to a created character; read and changed under the lock on characters.
    /// </summary>
    uint lastCharacter;

    public GameServer(int loginPort = 9101, int gatewayPort = 9102, string? key = null)
    {
        this.key = key;
        Login = new Port(loginPort, c => Serve(c, false));
        Gateway = new Port(gatewayPort, c => Serve(c, true));
        Switches.Kick += Kick;
        Switches.Drop += CloseGateway;
        Switches.Forget += ForgetCharacters;
        // The port closes before the connections do, or a dropped client could come straight back.
        // Switching on again opens the same Port, so its Dispose must not be final.
        Switches.GatewayUp += up =>
        {
            if (up)
                Gateway.Open();
            else
            {
                Gateway.Dispose();
                CloseGateway();
            }
        };
        // Needs no reply; the empty handler keeps Answer from reporting the message as one without
        // an answer.
        On<stUserVerifyVerCmd>((_, _) => { });
        On<stMobileLoginUserCmd>(OnLogin);
        On<stPasswdLogonUserCmd>(OnLogon);
        On<stCreateSelectUserCmd>(OnCreate);
        On<stLoginSelectUserCmd>(OnSelect);
        On<stChannelChatUserCmd>(OnChat);
        On<stRequestUserGameTimeTimerUserCmd>((p, _) => p.Send(GameTime()));
        AnswerBattles();
    }

    public void Start()
    {
        // The gateway opens first, because a login reply sends the client there at once.
        Gateway.Open();
        Login.Open();
    }

    /// <summary>Registers the handler for a message class; a later handler replaces an earlier one.</summary>
    public void On<T>(Action<Peer, T> answer)
        where T : ProtoMessage, new()
    {
        // This instance only supplies the command numbers for the key; every incoming message is
        // read into a new one.
        var sample = new T();
        answers[(sample.cmdVal, sample.paramVal)] = (peer, raw) =>
        {
            var message = new T();
            message.Read(raw.data);
            answer(peer, message);
        };
    }

    /// <summary>
    /// Searches all accounts and zones; returns the stored record itself, or null if no list holds
    /// the id.
    /// </summary>
    internal SelectUserInfo? FindCharacter(uint id)
    {
        lock (characters)
            return characters.Values.SelectMany(list => list).FirstOrDefault(character => character.id == id);
    }

    void ForgetCharacters()
    {
        lock (characters)
            characters.Clear();
    }

    /// <summary>
    /// Serves one connection from start to end. Received is connected before Run so that no message
    /// is missed, and Run must not return before the connection ends, since the peer leaves the
    /// list right after it. For a login connection that removal does nothing.
    /// </summary>
    void Serve(System.Net.Sockets.TcpClient client, bool gateway)
    {
        var peer = new Peer(client, Switches, key, Clock);
        peer.Received += Answer;
        if (gateway)
            lock (peers)
                peers.Add(peer);
        peer.Run();
        lock (peers)
            peers.Remove(peer);
    }

    /// <summary>
    /// Tells of every message, known or not, before its handler runs. One without a handler gets no
    /// reply.
    /// </summary>
    void Answer(Peer peer, ByteCmd raw)
    {
        string name = CommandFactory.getType(raw.cmdVal, raw.paramVal)?.Name ?? "?";
        bool known = answers.TryGetValue((raw.cmdVal, raw.paramVal), out var answer);
        Told?.Invoke($"{raw.cmdVal}/{raw.paramVal} {name}{(known ? "" : " (no answer)")}");
        answer?.Invoke(peer, raw);
    }

    void OnLogin(Peer peer, stMobileLoginUserCmd m)
    {
        // The queue notice does not end the login: a refusal or a success follows it. With Queue
        // at 5 the client reads place 5 of 8.
        if (Switches.Queue > 0)
            peer.Send(
                new stServerReturnLoginFailedCmd
                {
                    byReturnCode = LOGINRESULT.LOGIN_RETURN_WAITING,
                    allNum = Switches.Queue + 3,
                    myPos = Switches.Queue,
                }
            );
        if (Switches.Refuse is { } code)
        {
            peer.Send(new stServerReturnLoginFailedCmd { byReturnCode = code });
            return;
        }
        // The first of several equal keys wins, and a value may itself contain "=".
        // "Zone=2&Uin=a%40b&Zone=3" gives zone "2" and account "a@b"; without any text the
        // defaults below apply.
        var query = Encoding
            .UTF8.GetString(m.str ?? [])
            .Split('&')
            .Select(p => p.Split('=', 2))
            .Where(p => p.Length == 2)
            .GroupBy(p => p[0])
            .ToDictionary(g => g.Key, g => Uri.UnescapeDataString(g.First()[1]));
        string zone = query.GetValueOrDefault("Zone", "1");
        string account = query.GetValueOrDefault("Uin", "");
        if (account == "")
            account = "demo";
        // Logins may run at the same time, so the increment is atomic; the first ticket is 1001.
        uint ticket = Interlocked.Increment(ref lastTicket);
        lock (tickets)
            tickets[ticket] = (account, zone);
        // OnLogon builds the key from the ticket in the same way to check it, so both places must
        // change together.
        peer.Send(
            new stServerReturnLoginSuccessCmd
            {
                zone = zone,
                accName = account,
                loginTempID = ticket,
                pstrIP = "127.0.0.1",
                wdPort = (uint)Gateway.Number,
                key = "k" + ticket,
            }
        );
    }

    void OnLogon(Peer peer, stPasswdLogonUserCmd m)
    {
        bool known;
        (string Account, string Zone) who;
        // Remove looks up and deletes in one step, so a ticket is spent even when the password
        // then turns out wrong.
        lock (tickets)
            known = tickets.Remove(m.loginTempID, out who);
        if (!known || m.pstrPassword != "k" + m.loginTempID)
        {
            peer.Send(new stGateReturnLoginFailedCmd { byReturnCode = LOGINRESULT.LOGIN_RETURN_VERIFY_ERROR });
            return;
        }
        (peer.Account, peer.Zone) = who;
        SendCharacters(peer);
        peer.Send(GameTime());
    }

    /// <summary>Returns the account's characters in its zone. Zone 1 starts with one character, every other zone with none.</summary>
    List<SelectUserInfo> CharactersOf(Peer peer)
    {
        string place = peer.Account + "@" + peer.Zone;
        lock (characters)
        {
            // The new list is stored before it is returned. Callers get this list, not a copy, so
            // what OnCreate adds to it lasts.
            if (!characters.TryGetValue(place, out var list))
                characters[place] = list =
                    peer.Zone == "1"
                        ?
                        [
                            new SelectUserInfo
                            {
                                id = 7,
                                zone = "1",
                                name = "林泽",
                                level = 12,
                                userType = 1,
                                sex = 1,
                                face = 101,
                            },
                        ]
                        : [];
            return list;
        }
    }

    void SendCharacters(Peer peer)
    {
        var list = CharactersOf(peer);
        var m = new stUserInfoUserCmd { size = (uint)list.Count };
        m.charInfo.AddRange(list);
        peer.Send(m);
    }

    void OnCreate(Peer peer, stCreateSelectUserCmd m)
    {
        var list = CharactersOf(peer);
        // Two characters made within one second still get different ids: at second 500 the first
        // gets 500 and the next 501.
        lock (characters)
        {
            // an id of this second: clients keep the chat lines of characters that a former server had, and must not take them for new ones
            lastCharacter = Math.Max(lastCharacter + 1, (uint)Clock.GetUtcNow().ToUnixTimeSeconds());
            list.Add(
                new SelectUserInfo
                {
                    id = lastCharacter,
                    zone = peer.Zone,
                    name = m.strUserName,
                    level = 1,
                    userType = m.charType,
                    sex = m.sex,
                    face = m.face,
                }
            );
        }
        // The reply is the whole list, sent after the lock is released so that sending holds up no
        // other account.
        SendCharacters(peer);
    }

    /// <summary>
    /// Looks only among the characters of the peer's own account and zone. An unknown number is
    /// told of, but the client gets no reply.
    /// </summary>
    void OnSelect(Peer peer, stLoginSelectUserCmd m)
    {
        var c = CharactersOf(peer).Find(character => character.id == m.charNo);
        if (c == null)
        {
            Told?.Invoke($"there is no character {m.charNo}");
            return;
        }
        var data = new t_MainUserData
        {
            id = c.id,
            name = c.name,
            zone = c.zone,
            level = c.level,
            sex = c.sex,
            face = c.face,
            vip = 1,
            userpower = 4200,
            country = 1,
        };
        // Amounts are placed by index, so the zeros must stay: 12,800 stands at index 2 and 360 at
        // index 5.
        data.moneys.AddRange([0, 0, 12_800, 0, 0, 360, 9_450, 5_120]);
        peer.Send(new stMainUserDataUserCmd { data = data });
        // Marks the end of the initial data, so anything added to it must be sent before this.
        peer.Send(new stEndOfInitDataDataUserCmd());
    }

    /// <summary>
    /// Only the sender hears anything: its own message back, then a fixed system line of the same
    /// type.
    /// </summary>
    static void OnChat(Peer peer, stChannelChatUserCmd m)
    {
        peer.Send(m);
        peer.Send(new stSysChatUserCmd { dwType = m.dwType, pstrChat = "收到" });
    }

    stGameTimeTimerUserCmd GameTime() => new() { qwGameTime = (uint)Clock.GetUtcNow().ToUnixTimeSeconds() };

    /// <summary>
    /// Returns a copy, so that callers can send and close without holding the lock, which Serve
    /// needs to remove a peer.
    /// </summary>
    Peer[] Connected()
    {
        lock (peers)
            return [.. peers];
    }

    /// <summary>Sends the kick message to every client of the gateway, then closes their connections.</summary>
    void Kick(uint reason)
    {
        foreach (var peer in Connected())
            peer.Send(new stKickOutUserCmd { reason = reason });
        CloseGateway();
    }

    /// <summary>
    /// Leaves the list of peers alone; Serve removes each one when its Run returns.
    /// </summary>
    void CloseGateway()
    {
        foreach (var peer in Connected())
            peer.Dispose();
    }

    public void Dispose()
    {
        // Both ports close first, so that no new client joins while the connected ones are being
        // closed.
        Login.Dispose();
        Gateway.Dispose();
        CloseGateway();
    }
}
