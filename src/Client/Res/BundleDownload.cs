namespace kq.res;

/// <summary>
/// The load of a bundle by its address. A fetched file is cached, and found again by address and version hash; local files are opened
/// directly.
/// </summary>
public sealed class BundleDownload : IDisposable
{
    readonly Task<string> fetch;
    readonly CancellationTokenSource stop = new();
    readonly string? cached;
    AsyncOp<Bundle>? open;

    public BundleDownload(string url, string hash = "")
    {
        if (FileUtilNew.LocalPath(url) is { } local)
        {
            fetch = Task.FromResult(local);
            return;
        }
        string file = cached = CacheFolder + "/" + CommonUtil.Md5Sum(url + hash);
        fetch = hash != "" && File.Exists(file) ? Task.FromResult(file) : Task.Run(() => Fetch(url, file));
    }

    /// <summary>The folder of fetched bundles: in the writable root, where the cache cleaner reaches it.</summary>
    internal static string CacheFolder => FileUtilNew.GetPersisitPath() + "/bundlecache";

    public Bundle? assetBundle => open?.Result;
    public string? error => fetch.Exception?.InnerException?.Message ?? open?.Error;

    /// <summary>Whether the load has ended. Poll it once a frame: the getter also opens the fetched file.</summary>
    public bool isDone
    {
        get
        {
            if (!fetch.IsCompleted)
                return false;
            if (!fetch.IsCompletedSuccessfully)
                return true;
            open ??= Bundle.OpenAsync(fetch.Result);
            // delete a cached file that is no bundle: a network's login page, for example, also comes with status 200
            if (open.Done && open.Result == null && cached != null && File.Exists(cached))
                File.Delete(cached);
            return open.Done;
        }
    }

    public void Dispose()
    {
        stop.Cancel();
        open?.Cancel();
    }

    string Fetch(string url, string file)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        string part = file + "." + Guid.NewGuid().ToString("N");
        try
        {
            var (status, _, body) = Http.Open(url);
            using (body)
            {
                if (status != 200)
                    throw new IOException("status " + status);
                using var output = File.Create(part);
                var buffer = new byte[1 << 16];
                for (int n; (n = body.Read(buffer)) > 0; output.Write(buffer, 0, n))
                    stop.Token.ThrowIfCancellationRequested();
            }
            Disk.Flush(part);
            File.Move(part, file, true); // never a half file under the final name
            return file;
        }
        finally
        {
            File.Delete(part);
        }
    }
}
