/// <summary>
/// The signed-in player of a game store; always empty, since no store's library ships with the client. Nothing here uses it; accounts come
/// through <see cref="ISDKInterface"/>.
/// </summary>
public class SteamController : Component
{
    public string Username { get; private set; } = "";
    public ulong SteamID { get; private set; }
    public string TicketID { get; private set; } = "";
    public string Language { get; private set; } = "";
    public string Currency { get; private set; } = "";

    public void Connect() => LoggerHelper.Warning("the game store is absent");

    public void ShoutDown() { }

    public void showUserName() => Username = "";

    public void GetSteamID() => SteamID = 0;

    public void GetLanguage() => Language = "";

    public void GetTicketID() => TicketID = "";

    public void GetCurrency() => Currency = "";
}
