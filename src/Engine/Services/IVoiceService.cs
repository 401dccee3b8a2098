namespace Engine;

/// <summary>
/// A service that records voice messages, keeps them and turns them into text. The answers are JSON texts on the main thread, in a later
/// frame; "result" 0 is success.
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
