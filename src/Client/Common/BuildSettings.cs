/// <summary>
/// Values that belong to a build and not to its code: <c>dotnet build -p:LoginServer=… -p:LoginPassword=…</c>. None has a default,
/// none is ever logged.
/// </summary>
public static class BuildSettings
{
    /// <summary>Address of the development login server.</summary>
    public static string LoginServer => Get("Client.LoginServer");
    public static string LoginPassword => Get("Client.LoginPassword");

    /// <summary>
    /// Whether scripts and table patches without a checksum in their list are accepted: for update servers that are still being built.
    /// </summary>
    public static bool AllowEmptyChecksum => Get("Client.AllowEmptyChecksum") == "true";

    /// <summary>The distribution channel on which a kicked-out player switches accounts; elsewhere the client restarts.</summary>
    public static string AccountSwitchChannel => Get("Client.AccountSwitchChannel");

    static string Get(string name) => AppContext.GetData(name) as string ?? "";
}
