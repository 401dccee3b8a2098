/// <summary>
/// Saves files whole or not at all, without delaying a frame. The caller writes a temporary file, and so learns of a full disk; a worker
/// flushes that file and renames it. When saves come faster than the disk, the latest counts. Main thread.
/// </summary>
sealed class BackgroundSaver
{
    const string Written = ".tmp";
    const string Flushing = ".new";

    /// <summary>Keeps the worker from taking a file that is half written.</summary>
    readonly Lock gate = new();
    Task worker = Task.CompletedTask;

    public BackgroundSaver() => AppDomain.CurrentDomain.ProcessExit += (_, _) => WaitUntilSaved();

    public void Save(string file, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        lock (gate)
        {
            try
            {
                File.WriteAllBytes(file + Written, bytes);
            }
            catch
            {
                FileUtilNew.DropPart(file + Written);
                throw;
            }
        }
        worker = worker.ContinueWith(_ => Finish(file), TaskScheduler.Default);
    }

    public void WaitUntilSaved() => worker.Wait();

    void Finish(string file)
    {
        try
        {
            lock (gate)
            {
                if (!File.Exists(file + Written))
                    return; // an earlier turn of the worker has saved these bytes
                File.Move(file + Written, file + Flushing, true);
            }
            FileUtilNew.Replace(file + Flushing, file);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            LoggerHelper.Error($"{file} cannot be saved:{e.Message}");
        }
    }
}
