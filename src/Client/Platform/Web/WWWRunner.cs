/// <summary>Carries the tasks of <see cref="WWWUtil"/>.</summary>
public class WWWRunner : Component
{
    const float TIMEOUT = 10;

    /// <summary>
    /// The one callback serves both outcomes, so it receives either the body or the error text.
    /// </summary>
    public void StartGet(string url, LuaFunctionRef? cb) => StartTask(GetText(url, TIMEOUT, cb, cb));

    /// <summary>
    /// A time-out below one second is raised to one: 0.2 becomes 1, while 2.5 stays 2.5.
    /// </summary>
    public void StartGet2(string url, LuaFunctionRef? cb, float outtime, LuaFunctionRef? outtimecb) =>
        StartTask(GetText(url, outtime >= 1 ? outtime : 1, cb, outtimecb));

    public void StartGet(string url, Action<string, Texture2D?>? cb) => StartTask(GetPicture(url, cb));

    static IEnumerator GetText(string url, float timeout, LuaFunctionRef? succeeded, LuaFunctionRef? failed)
    {
        // Both references are held until the request has ended and its callback has run, then
        // released; a null one is skipped.
        using (succeeded)
        using (failed)
        {
            // File addresses count as the game's own only inside the persistent or streaming
            // folder; web addresses give false here.
            var fetch = Http.Get(url, timeout, IsOwnFile(url));
            yield return fetch;
            if (fetch.Error == null)
                LuaManager.CallGuarded(succeeded, fetch.Result!.Text);
            else
            {
                // Just one of the two callbacks runs: this branch leaves the success callback
                // uncalled.
                Log.Error($"{url} error {fetch.Error}");
                LuaManager.CallGuarded(failed, "error " + fetch.Error);
            }
        }
    }

    static IEnumerator GetPicture(string url, Action<string, Texture2D?>? cb)
    {
        var fetch = WebPicture.Get(url, TIMEOUT, IsOwnFile(url));
        yield return fetch;
        if (fetch.Error != null)
            Log.Error($"{url} error {fetch.Error}");
        // Without an error the callback gets "ok" and the texture; after a failure, the reason and
        // no texture.
        cb?.Invoke(fetch.Error ?? "ok", fetch.Result?.Texture);
    }

    /// <summary>
    /// Whether the address names a file in the game's own folders. No other file may be fetched: scripts pass on addresses that servers
    /// name.
    /// </summary>
    static bool IsOwnFile(string url) =>
        Uri.TryCreate(url, UriKind.Absolute, out var address)
        && address.IsFile
        && (Folders.Inside(Folders.Persistent, address.LocalPath) ?? Folders.Inside(Folders.Streaming, address.LocalPath)) != null;
}
