/*
 * Names the audio events; the requests with LUA in their name have texts of their own, apart from
 * the plain ones.
 */
namespace kq.evt;

public static class AudioEventType
{
    public const string PLAY_SOUND = "audio.play.sound";
    public const string PLAY_BG = "audio.play.bg";
    public const string PLAY_LUA_SOUND = "audio.play.lua.sound";
    public const string STOP_LUA_SOUND = "audio.stop.lua.sound";
    public const string PLAY_LUA_BG = "audio.play.lua.bg";
    public const string SOUND_STATUS = "audio.sound.status";
}
