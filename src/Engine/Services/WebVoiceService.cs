using System.Text.Json;
using System.Text.Json.Nodes;

namespace Engine;

/// <summary>
/// Voice messages through a plain web service. A recording is a WAV file, whatever its name says. The file is posted to
/// <see cref="Address"/>, which answers <c>{"text": what was said, "url": where the file can be fetched}</c>. Without an address or a
/// microphone, whatever needs them is answered with a failure. Call from the main thread; a worker uploads.
/// </summary>
public sealed class WebVoiceService : IVoiceService
{
    const int TimeoutSeconds = 30;

    /// <summary>The longest message in seconds: a minute, plus what a late frame adds to a recording.</summary>
    const int MostSeconds = 65;

    /// <summary>The largest file in bytes; holds <see cref="MostSeconds"/> at the microphone's rate.</summary>
    const int MostBytes = 2 << 20;

    /// <summary>The longest answer to an upload: text and address, which are parsed at once.</summary>
    const int MostAnswerBytes = 1 << 20;
    const int LowestRate = 8_000;
    const int HighestRate = 48_000;

    string application = "";
    string language = "";
    IRecording? recording;
    string recordingFile = "";

    /// <summary>The download that is to be played as soon as it is there.</summary>
    AsyncOp<HttpAnswer>? wanted;
    AudioSource? speaker;

    public string Address { get; set; } = "";

    /// <summary>The callback that starts a recording; returns null when nothing can be recorded.</summary>
    public Func<IRecording?> Record { get; set; } = Microphone.Start;

    public void Initialise(string application, string folder, Action<string> answer)
    {
        this.application = application;
        Answer(answer, Reachable());
    }

    public void Bind(string userJson, string server, string[] channels, Action<string> answer) => Answer(answer, Reachable());

    public void SetLanguage(string speech, string text) => language = speech;

    public void StartRecording(string file, string extra)
    {
        recording?.Stop();
        recording = Address == "" ? null : Record();
        recordingFile = file;
    }

    public void StopRecording(Action<string> answer)
    {
        short[] samples = recording?.Stop() ?? [];
        recording = null;
        samples = samples[..Math.Min(samples.Length, MostSeconds * Microphone.SampleRate)]; // nobody would play a longer message
        Answer(answer, samples.Length == 0 ? Failure("nothing was recorded") : Save(samples));
    }

    public void Upload(string file, string id, Action<string> uploaded, Action<string> recognised)
    {
        string query = $"app={Uri.EscapeDataString(application)}&id={Uri.EscapeDataString(id)}&language={Uri.EscapeDataString(language)}";
        string address = Address + (Address.Contains('?') ? "&" : "?") + query;
        Task.Run(() =>
        {
            var result = Post(address, file);
            Discard(file);
            Answer(uploaded, result);
            Answer(recognised, result);
        });
    }

    /// <summary>
    /// Fetches and plays a message. Any player can type an address into the chat: only the service is asked, and only a recording is
    /// played.
    /// </summary>
    public void Play(string url, Action<string> answer)
    {
        StopPlaying();
        var fetch = wanted = Http.Get(url, TimeoutSeconds, mostBytes: MostBytes, onlyFrom: Address);
        fetch.Completed += () => Answer(answer, wanted == fetch ? PlayFetched(fetch) : Failure("stopped"));
    }

    public void StopPlaying()
    {
        wanted = null;
        if (speaker != null)
        {
            EngineObject.Destroy(speaker.Clip);
            EngineObject.Destroy(speaker.GameObject);
        }
        speaker = null;
    }

    static JsonObject Success() => new() { ["result"] = 0, ["errId"] = 0 };

    static JsonObject Failure(string why) =>
        new()
        {
            ["result"] = 1,
            ["errId"] = 1,
            ["msg"] = why,
            ["errMsg"] = why,
        };

    static void Answer(Action<string> answer, JsonObject result)
    {
        string json = result.ToJsonString();
        MainThread.Post(() => answer(json));
    }

    static JsonObject Post(string address, string file)
    {
        try
        {
            string answer = Http.Send(address, File.ReadAllBytes(file), "audio/wav", TimeoutSeconds * 1000, MostAnswerBytes);
            if (JsonText.ReadObject(answer) is not { } found || found["url"]?.ToString() is not { Length: > 0 } url)
                return Failure("the voice service names no address");
            var result = Success();
            result["fileurl"] = url;
            result["url"] = url;
            result["resultInfo"] = found["text"]?.ToString() ?? "";
            return result;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException or ArgumentException)
        {
            return Failure(e.Message);
        }
    }

    /// <summary>Deletes a recording. Nobody asks for it again, and every minute of talk would keep 2 MB of the player's disk.</summary>
    static void Discard(string file)
    {
        try
        {
            File.Delete(file);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning("A voice message stays on the disk: " + e.Message);
        }
    }

    JsonObject Reachable() => Address == "" ? Failure("no voice service") : Success();

    /// <summary>Writes the recording to its file. The answer gives the length in whole seconds, rounded up.</summary>
    JsonObject Save(short[] samples)
    {
        try
        {
            File.WriteAllBytes(recordingFile, WaveFile.Write(samples, Microphone.SampleRate));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return Failure(e.Message);
        }
        var result = Success();
        result["strfilepath"] = recordingFile;
        result["time"] = (samples.Length + Microphone.SampleRate - 1) / Microphone.SampleRate;
        return result;
    }

    JsonObject PlayFetched(AsyncOp<HttpAnswer> fetch)
    {
        if (fetch.Error != null)
            return Refuse(fetch.Error);
        try
        {
            Speak(ClipOf(fetch.Result!.Bytes));
            return Success();
        }
        catch (InvalidDataException e)
        {
            return Refuse(e.Message);
        }
    }

    static JsonObject Refuse(string why)
    {
        Log.Error("A voice message is not played: " + why);
        return Failure(why);
    }

    /// <summary>
    /// Checks a fetched file and makes a clip. The file is written anew, so that the decoder sees only the samples that were checked.
    /// </summary>
    static AudioClip ClipOf(byte[] file)
    {
        var samples = WaveFile.Read(file, out int rate);
        if (rate is < LowestRate or > HighestRate)
            throw new InvalidDataException($"it has {rate} samples a second, allowed are {LowestRate} to {HighestRate}");
        if (samples.IsEmpty || samples.Length > MostSeconds * rate)
            throw new InvalidDataException($"it lasts {samples.Length / rate} s, expected is a sound of at most {MostSeconds} s");
        return AudioClip.FromBytes(WaveFile.Write(samples, rate), "voice message");
    }

    void Speak(AudioClip clip)
    {
        var holder = new GameObject("VoiceMessage");
        GameObject.DontDestroyOnLoad(holder);
        speaker = holder.AddComponent<AudioSource>();
        speaker.Clip = clip;
        speaker.Play();
    }
}
