using System.Diagnostics;

/// <summary>
/// Records the screen as numbered pictures and has an outside encoder make a movie of them. Encoder, pictures and movies lie in the
/// current directory.
/// </summary>
public class movieRecord : Component
{
    const string Encoder = "ffmpeg.exe";
    const string PictureFolder = "tImg";
    const string PicturePrefix = "img";
    const string MovieFolder = "movie";

    /// <summary>Seconds that have to pass between two pictures.</summary>
    const float curSpan = 0.04f;

    /// <summary>The recorder that was made last.</summary>
    public static movieRecord? inst;

    /// <summary>Called with the file name of each finished movie, on the main thread.</summary>
    public static Action<string>? OnMovieCreateOver;

    /// <summary>Whether the encoder is reading the pictures.</summary>
    static bool encoding;

    bool recording;

    /// <summary>The seconds since the last picture.</summary>
    float nowTime;

    /// <summary>The number of the next picture.</summary>
    int index;

    /// <summary>Starts a recording and deletes the pictures of the last one. Refused while the last movie is still being made.</summary>
    [Callable]
    public void StartRecord()
    {
        if (!DeveloperSwitch.IsOn)
            return;
        if (encoding)
        {
            Log.Warning("No recording can start before the last movie is done");
            return;
        }
        if (Directory.Exists(PictureFolder))
            Directory.Delete(PictureFolder, true);
        Directory.CreateDirectory(PictureFolder);
        index = 0;
        recording = true;
    }

    /// <summary>
    /// Stops the recording and starts the encoder. Returns at once; <see cref="OnMovieCreateOver"/> tells when the movie is there.
    /// </summary>
    [Callable]
    public void StopRecord()
    {
        index = 0;
        recording = false;
        CreateMovie(PictureFolder, PicturePrefix, MovieName(TimerClock.UtcNow.LocalDateTime));
    }

    /// <summary>Does nothing: the movie's frame rate is fixed.</summary>
    [Callable]
    public void SetRate() { }

    /// <summary>Starts the encoder, unless it is running. A failure of the encoder is logged, and no movie is announced then.</summary>
    public static void CreateMovie(string folder, string prefix, string output)
    {
        if (!DeveloperSwitch.IsOn || encoding)
            return;
        string home = Environment.CurrentDirectory;
        string[] arguments = ["-i", $"{home}/{folder}/{prefix}%d.jpg", "-r", "25", "-vcodec", "mpeg4", output];
        var command = new ProcessStartInfo($"{home}/{Encoder}", arguments)
        {
            WorkingDirectory = home,
            CreateNoWindow = true,
            RedirectStandardInput = true,
            RedirectStandardError = true,
        };
        encoding = true;
        new Thread(() =>
        {
            string? failure = Encode(command);
            MainThread.Post(() => OnEncoded(output, failure));
        })
        {
            IsBackground = true,
            Name = "movie encoder",
        }.Start();
    }

    /// <summary>Returns the file name of a movie made at this time. The hour is that of the 12-hour clock.</summary>
    internal static string MovieName(DateTime time) => $"{MovieFolder}/{time:yyyyMMddhhmmss}.mp4";

    protected override void OnCreated()
    {
        inst = this;
        if (!DeveloperSwitch.IsOn)
            return;
        Directory.CreateDirectory(PictureFolder);
        Directory.CreateDirectory(MovieFolder);
    }

    protected override void OnUpdate()
    {
        if (!recording)
            return;
        nowTime += Time.Delta;
        if (nowTime <= curSpan)
            return;
        nowTime = 0;
        StartTask(TakePicture());
    }

    IEnumerator TakePicture()
    {
        yield return Wait.EndOfFrame;
        if (recording)
            File.WriteAllBytes($"{PictureFolder}/{PicturePrefix}{index++}.jpg", ScreenEffects.CaptureJpeg());
    }

    /// <summary>Runs the encoder to its end, on the worker thread. Returns what went wrong, or null.</summary>
    static string? Encode(ProcessStartInfo command)
    {
        try
        {
            using var encoder = Process.Start(command)!;
            encoder.StandardInput.Close(); // a question, such as whether to overwrite, must not wait for an answer
            while (encoder.StandardError.ReadLine() is { } line)
                if (line != "")
                    Log.Info(line);
            encoder.WaitForExit();
            return encoder.ExitCode == 0 ? null : $"{Encoder} ended with the code {encoder.ExitCode}";
        }
        catch (Exception e) when (e is System.ComponentModel.Win32Exception or IOException)
        {
            return e.Message;
        }
    }

    static void OnEncoded(string movie, string? failure)
    {
        encoding = false;
        if (failure != null)
            LoggerHelper.Error($"The movie {movie} was not made: {failure}", false);
        else
            OnMovieCreateOver?.Invoke(movie);
    }
}
