using Engine;
using kq.res;
using kq.util;
using Xunit;

public sealed class AudioTests : CommonTest
{
    readonly AudioManager audio = AudioManager.Instance();

    public AudioTests()
    {
        AssetLoader2.debugRes = true;
        var ui = new BundleFolder("ui", loose: true);
        foreach (string name in new[] { "tap", "Song", "march" })
            ui.Add($"sound/{name.ToLowerInvariant()}.vaskel", [], m => m.Add(name, "sound", name + ".wav", Wave(1.2f)));
        ui.Finish();
        new BundleFolder("res", loose: true).Finish();
        StartAssets();
        new GameObject("timers").AddComponent<Timer1Runner>();
        audio.Init();
        audio.SetMusicVolume(50);
        audio.SetSoundVolume(80);
    }

    /// <summary>Returns a wave file of silence, 8 bits at 8 kHz.</summary>
    static byte[] Wave(float seconds)
    {
        int count = (int)(8000 * seconds);
        var file = new MemoryStream();
        var writer = new BinaryWriter(file);
        writer.Write("RIFF"u8);
        writer.Write(36 + count);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        foreach (short value in new short[] { 1, 1 })
            writer.Write(value);
        writer.Write(8000);
        writer.Write(8000);
        foreach (short value in new short[] { 1, 8 })
            writer.Write(value);
        writer.Write("data"u8);
        writer.Write(count);
        writer.Write(Enumerable.Repeat((byte)128, count).ToArray());
        return file.ToArray();
    }

    static AudioSource Music => GameObject.Find("BGMusic")!.GetComponent<AudioSource>()!;
    static AudioSource[] Effects =>
        [.. GameObject.Find("effectroot")!.GetComponentsInChildren<AudioSource>(true).Where(source => source.Clip != null)];

    void StepAudio(Func<bool> done) =>
        StepUntil(() =>
        {
            audio.Update();
            return done();
        });

    [Fact]
    public void Only_the_latest_music_starts_and_it_starts_again_after_a_restart()
    {
        AllowMissingBundles(); // a worker may or may not have looked for the missing music when the test ends
        Messenger.Broadcast("audio.play.bg", "Song.wav");
        Messenger.Broadcast("audio.play.bg", "march.wav");
        Messenger.Broadcast("audio.play.bg", "0");
        StepAudio(() => Music.Clip != null);
        Pass(1, 0.5f);
        Assert.Equal(("march", true, 0.5f), (Music.Clip!.Name, Music.Loop, Music.Volume));
        audio.PlayBG("nothing.wav");
        Pass(1, 0.5f);
        Assert.Equal("march", Music.Clip!.Name);

        audio.Init();
        audio.PlayBG("march.wav");
        StepAudio(() => Music.Clip != null);
    }

    [Fact]
    public void Effects_wait_for_their_time_and_clip_and_free_their_source()
    {
        Messenger.Broadcast("audio.play.sound", "tap.wav", 0.5f);
        for (int i = 0; i < 4; i++)
        {
            World.Step(0.1f);
            audio.Update();
        }
        Assert.Empty(Effects);
        StepAudio(() => Effects.Length == 1);
        Assert.Equal(0.8f, Effects[0].Volume);
        World.Step(0.01f);
        clock.Advance(1900);
        World.Step(0.01f);
        Assert.Single(Effects);
        clock.Advance(200);
        World.Step(0.01f);
        Assert.Empty(Effects);

        audio.PlaySound("tap.wav"); // from the cache, on the source that is free again
        Assert.Single(Effects);
        audio.StopAudio();
        Assert.Empty(Effects);
        Assert.Single(GameObject.Find("effectroot")!.GetComponentsInChildren<AudioSource>(true));
    }

    [Fact]
    public void Scripts_start_music_and_a_sound_that_ends_all_other_effects()
    {
        var scripts = new GameObject("gameroot").AddComponent<LuaManager>().luaState!;
        audio.PlaySound("Song.wav");
        scripts.Run("LuaMessenger.Broadcast('audio.play.lua.bg', { { fileName = 'march.wav' } })");
        StepAudio(() => Music.Clip != null && Effects.Length == 1);

        scripts.Run("LuaMessenger.Broadcast('audio.play.lua.sound', { { fileName = 'tap.wav', delay = 0.5 } })");
        float asked = Time.Now;
        Assert.Empty(Effects);
        StepAudio(() => Effects.Length == 1);
        Assert.Equal(("march", "tap"), (Music.Clip!.Name, Effects[0].Clip!.Name));
        Assert.True(Time.Now - asked > 0.45f, "the sound did not wait");
    }

    [Fact]
    public void An_effect_that_was_missing_plays_once_its_bundle_is_there()
    {
        AllowMissingBundles();
        string file = Directory.GetFiles(Folder, "tap.vaskel", SearchOption.AllDirectories).Single();
        File.Move(file, file + ".away");
        audio.PlaySound("tap.wav");
        StepAudio(() => Errors.Exists(line => line.Contains("failed to get assetbundle")));
        File.Move(file + ".away", file);
        audio.PlaySound("tap.wav");
        StepAudio(() => Effects.Length == 1);
    }

    [Fact]
    public void A_preload_ends_whatever_its_list_holds()
    {
        ExpectError(NoSuchFile, "sound/nothing.vaskel");
        int ended = 0;
        audio.PreLoadSound([""], () => ended++);
        Assert.Equal(1, ended);
        audio.PreLoadSound(["tap.wav", "", "nothing.wav", "0", "march.wav"], () => ended++);
        audio.PreLoadSound(["Song.wav"], () => ended++);
        StepAudio(() => ended == 3);
    }
}
