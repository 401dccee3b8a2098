using System.Collections.Concurrent;
using System.Net;
using System.Text.Json.Nodes;

namespace SampleServer;

/// <summary>The look-ups of notice pictures and head icons, and the voice messages that players have posted. Safe on any thread.</summary>
sealed class MediaPages(string address, GameServer game)
{
    const uint WomansFace = 102;

    static readonly string[] Notices = ["lanterns.png", "archery.png"];

    readonly ConcurrentDictionary<string, byte[]> voices = [];
    int lastVoice;

    public static string NoticeCount(HttpListenerRequest request) => new JsonObject { ["nu"] = Notices.Length }.ToJsonString();

    public string Notice(HttpListenerRequest request) =>
        int.TryParse(request.QueryString["img"], out int number) && Notices.ElementAtOrDefault(number - 1) is { } name
            ? new JsonObject { ["src"] = $"{address}/pic/{name}" }.ToJsonString()
            : "{}";

    /// <summary>Answers the look-up of a head icon: all men have one picture, all women another, and forgotten characters none.</summary>
    public string HeadIcon(HttpListenerRequest request)
    {
        if (!uint.TryParse(request.QueryString["userid"], out uint id) || game.FindCharacter(id) is not { } character)
            return "false";
        return new JsonObject
        {
            ["IMG_PATH"] = character.face == WomansFace ? "/pic/su_wan.png" : "/pic/lin_ze.png",
            ["STAT"] = "1",
            ["HTPHOST"] = address,
            ["UPDATE_TIME"] = "1",
        }.ToJsonString();
    }

    /// <summary>Stores a posted voice message and returns its address and transcript. The transcript is always the same.</summary>
    public string KeepVoice(HttpListenerRequest request)
    {
        var file = new MemoryStream();
        request.InputStream.CopyTo(file);
        string path = "/voice/" + Interlocked.Increment(ref lastVoice);
        voices[path] = file.ToArray();
        return new JsonObject { ["text"] = "今夜三更，出关迎敌。", ["url"] = address + path }.ToJsonString();
    }

    public byte[]? Voice(string path) => voices.GetValueOrDefault(path);
}
