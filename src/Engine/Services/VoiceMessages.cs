namespace Engine;

/// <summary>
/// A service that records voice messages, keeps them and turns them into text. Its answers are JSON texts on the main thread, in a
/// later frame; "result" 0 is success.
/// </summary>
public interface IVoiceService
{
    void Initialise(string application, string folder, Action<string> answer);
    void Bind(string userJson, string server, string[] channels, Action<string> answer);
    void SetLanguage(string speech, string text);
    void StartRecording(string file, string extra);
    void StopRecording(Action<string> answer);
    void Upload(string file, string id, Action<string> uploaded, Action<string> recognised);
    void Play(string url, Action<string> answer);
    void StopPlaying();
}

public static class VoiceMessages
{
    /// <summary>Without a service, everything that has an answer is answered with a failure.</summary>
    public static IVoiceService Service { get; set; } = new Absent();

    sealed class Absent : IVoiceService
    {
        static void Refuse(Action<string> answer) =>
            MainThread.Post(() => answer("""{"result":1,"errId":1,"msg":"no voice service","errMsg":"no voice service"}"""));

        public void Initialise(string application, string folder, Action<string> answer) => Refuse(answer);

        public void Bind(string userJson, string server, string[] channels, Action<string> answer) => Refuse(answer);

        public void SetLanguage(string speech, string text) { }

        public void StartRecording(string file, string extra) { }

        public void StopRecording(Action<string> answer) => Refuse(answer);

        public void Upload(string file, string id, Action<string> uploaded, Action<string> recognised)
        {
            Refuse(uploaded);
            Refuse(recognised);
        }

        public void Play(string url, Action<string> answer) => Refuse(answer);

        public void StopPlaying() { }
    }
}
