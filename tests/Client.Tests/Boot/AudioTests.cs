/*
 * Checks the audio manager with small wave files that the constructor puts into bundles, so that
 * clips take the way through the asset loader. Orders reach the manager as Messenger broadcasts,
 * as LuaMessenger broadcasts from scripts, or as direct calls. Loading takes several updates, so a
 * test gives its orders, steps with StepAudio until a condition holds, and then reads the sources
 * below "BGMusic" and "effectroot". The last test compares random orders with a list of the
 * effects that should be heard.
 */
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
        // The bundle's file name is in lower case while the clip inside keeps its own spelling:
        // "Song" lies in sound/song.vaskel. Asking for "Song.wav" therefore also tests that the
        // two spellings are matched.
        foreach (string name in new[] { "tap", "Song", "march" })
            ui.Add($"sound/{name.ToLowerInvariant()}.vaskel", [], m => m.Add(name, "sound", name + ".wav", Wave(1.2f)));
        // Three bytes cannot be a wave file, so this bundle opens and its clip fails to be read.
        ui.Add("sound/noise.vaskel", [], m => m.Add("noise", "sound", "noise.wav", [1, 2, 3]));
        ui.Finish();
        new BundleFolder("res", loose: true).Finish();
        StartAssets();
        new GameObject("timers").AddComponent<Timer1Runner>();
        audio.Init();
        // The sources take these percentages as fractions, and the tests expect 0.5 for music and
        // 0.8 for effects.
        audio.SetMusicVolume(50);
        audio.SetSoundVolume(80);
    }

    /// <summary>Returns a wave file of silence, 8 bits at 8 kHz.</summary>
    static byte[] Wave(float seconds)
    {
        // One byte per sample makes the sample count the data size as well: 1.2 seconds give 9600
        // bytes, and the size field in the header becomes 9636.
        int count = (int)(8000 * seconds);
        var file = new MemoryStream();
        var writer = new BinaryWriter(file);
        // A u8 literal is written as bare bytes. Writing a string instead would put a length in
        // front of it and break the header.
        writer.Write("RIFF"u8);
        writer.Write(36 + count);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        // Format 1 (plain samples) and one channel. The loop variable is a short so that each
        // value takes two bytes; an int would take four and shift the rest of the header.
        foreach (short value in new short[] { 1, 1 })
            writer.Write(value);
        writer.Write(8000);
        writer.Write(8000);
        foreach (short value in new short[] { 1, 8 })
            writer.Write(value);
        writer.Write("data"u8);
        writer.Write(count);
        // Samples of 8 bits are unsigned, so silence is the middle value 128 and not 0.
        writer.Write(Enumerable.Repeat((byte)128, count).ToArray());
        return file.ToArray();
    }

    static AudioSource Music => GameObject.Find("BGMusic")!.GetComponent<AudioSource>()!;
    /// <summary>
    /// Inactive sources are searched too, and a source counts as an effect while it holds a clip. A
    /// freed source stays in the scene without one.
    /// </summary>
    static AudioSource[] Effects =>
        [.. GameObject.Find("effectroot")!.GetComponentsInChildren<AudioSource>(true).Where(source => source.Clip != null)];

    /// <summary>
    /// The manager is updated before each look at the condition, so even a condition that is true
    /// at once gives it one update.
    /// </summary>
    void StepAudio(Func<bool> done) =>
        StepUntil(() =>
        {
            audio.Update();
            return done();
        });

    /// <summary>
    /// Three orders arrive before any clip has loaded. "march" replaces "Song", and "0" names no
    /// music and must leave "march" in place.
    /// </summary>
    [Fact]
    public void Only_the_latest_music_starts_and_it_starts_again_after_a_restart()
    {
        AllowMissingBundles(); // a worker may or may not have looked for the missing music when the test ends
        Messenger.Broadcast("audio.play.bg", "Song.wav");
        Messenger.Broadcast("audio.play.bg", "march.wav");
        Messenger.Broadcast("audio.play.bg", "0");
        StepAudio(() => Music.Clip != null);
        Assert.Equal("march", Music.Clip!.Name);
        Pass(1, 0.5f);
        Assert.Equal(("march", true, 0.5f), (Music.Clip!.Name, Music.Loop, Music.Volume));

        ExpectError("'Bundle sound/noise.vaskel, noise.wav' cannot be read");
        audio.PlayBG("nothing.wav");
        audio.PlayBG("noise.wav");
        StepAudio(() => Errors.Exists(line => line.Contains("noise.wav")));
        // One more update after the error shows that the failed clip does not replace the running
        // music.
        StepAudio(() => true);
        Assert.Equal(("march", true), (Music.Clip!.Name, Music.IsPlaying));

        audio.Init();
        World.Step(0.01f); // the former source is gone
        audio.PlayBG("march.wav");
        audio.PlayBG("nothing.wav"); // missing music does not keep the piece before it from starting
        StepAudio(() => Music.Clip != null);
    }

    /// <summary>
    /// The order asks for a delay of 0.5 seconds, and four steps of 0.1 stay below it, so no source
    /// may hold a clip yet.
    /// </summary>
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
        // The clip lasts 1.2 seconds, but its source is held for 2. It is still taken after 1900
        // milliseconds and free after 2100.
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
        // One source in all, inactive ones included, shows that the second effect took the freed
        // source and did not add another.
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
        // The script's sound silences "Song" when it is ordered, not when its own delay is over.
        Assert.Empty(Effects);
        StepAudio(() => Effects.Length == 1);
        Assert.Equal(("march", "tap"), (Music.Clip!.Name, Effects[0].Clip!.Name));
        // The limit lies a little below the delay of 0.5, which leaves room for rounding in the
        // frame times.
        Assert.True(Time.Now - asked > 0.45f, "the sound did not wait");
    }

    [Fact]
    public void An_effect_that_was_missing_plays_once_its_bundle_is_there()
    {
        AllowMissingBundles();
        string file = Directory.GetFiles(Folder, "tap.vaskel", SearchOption.AllDirectories).Single();
        // With the bundle moved away the first order fails. The second must load afresh, so a
        // failure may not be remembered as the answer for this clip.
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
        // A list with nothing to load calls back before PreLoadSound returns; no step runs between
        // the call and the check.
        audio.PreLoadSound([""], () => ended++);
        Assert.Equal(1, ended);
        // Blank, missing and "0" entries stand between good ones, and a second list is started
        // while this one loads. Each list must still report its end.
        audio.PreLoadSound(["tap.wav", "", "nothing.wav", "0", "march.wav"], () => ended++);
        audio.PreLoadSound(["Song.wav"], () => ended++);
        StepAudio(() => ended == 3);
    }

    [Fact]
    public void A_line_that_is_skipped_while_it_loads_is_not_heard_over_the_next_one()
    {
        var scripts = new GameObject("gameroot").AddComponent<LuaManager>().luaState!;
        scripts.Run("function say(line) LuaMessenger.Broadcast('audio.play.lua.sound', { { fileName = line, delay = 0 } }) end");
        scripts.Run("say 'Song.wav' say 'march.wav'");
        StepAudio(() => Effects.Length > 0);
        // Further updates give the skipped "Song" time to finish loading; a late start would show
        // up in the list below.
        for (int i = 0; i < 10; i++)
            StepAudio(() => true);
        Assert.Equal(["march"], Effects.Select(source => source.Clip!.Name));

        scripts.Run("say 'tap.wav' LuaMessenger.Broadcast('audio.stop.lua.sound')");
        Pass(0.5f, 0.01f);
        Assert.Empty(Effects);
    }

    /// <summary>
    /// Orders in quick succession, over changes of the scene: the last music plays at its volume, and every effect is heard at
    /// its time, once, until its clip is over or all effects are stopped.
    /// </summary>
    [Theory]
    [MemberData(nameof(Seeds))]
    public void Random_orders_leave_the_music_and_the_effects_that_were_asked_for(int seed)
    {
        Rng.Seed(seed);
        // The random run changes scenes. The loader and the timers have to outlive that, or later
        // orders could neither load nor end.
        NoDestroyRoot.Add(AssetLoader2.Instance!.GameObject);
        NoDestroyRoot.Add(GameObject.Find("timers")!);
        string[] names = ["tap", "Song", "march"];
        Array.ForEach(names, name => audio.PlaySound(name + ".wav"));
        StepAudio(() => Effects.Length == names.Length); // from now on, effects start without a load
        audio.StopAudio();

        string? music = null;
        int musicVolume = 50;
        List<(string Name, float From)> effects = [];
        for (int step = 0; step < 60; step++)
        {
            string name = names[Rng.Range(0, names.Length)];
            switch (Rng.Range(0, 8))
            {
                case 0 or 1:
                    Messenger.Broadcast("audio.play.bg", name + ".wav");
                    music = name;
                    break;
                case 2:
                    Messenger.Broadcast("audio.play.bg", "0");
                    break;
                case 3 or 4:
                    float delay = Rng.Range(0, 3) * 0.52f; // never on the edge of a frame
                    Messenger.Broadcast("audio.play.sound", name + ".wav", delay);
                    effects.Add((name, Time.Now + delay));
                    break;
                case 5:
                    Messenger.Broadcast("audio.stop.lua.sound");
                    // A stop ends the effects that have begun. One whose delay is still running
                    // stays in the list and must be heard later.
                    effects.RemoveAll(effect => effect.From <= Time.Now);
                    break;
                case 6:
                    audio.SetMusicVolume(musicVolume = Rng.Range(0, 101));
                    break;
                case 7:
                    Scenes.LoadAsync("battle0");
                    break;
            }
            // Half of the steps let no time pass, so that several orders fall into the same
            // moment.
            if (Rng.Range(0, 2) == 0)
                continue;
            for (int frames = Rng.Range(1, 40); frames > 0; frames--)
            {
                Pass(0.05f);
                audio.Update();
            }
            const float Held = 2; // a source is freed after whole seconds
            effects.RemoveAll(effect => effect.From + Held < Time.Now - 0.2f);
            // Near its start and end an effect may or may not be heard, so there are two lists.
            // With From = 10 it must be heard between 10.1 and 11.9, and it may be heard from 9.9
            // until it leaves the list after 12.2.
            var sure = effects.Where(effect => effect.From < Time.Now - 0.1f && effect.From + Held > Time.Now + 0.1f).Select(e => e.Name);
            var possible = effects.Where(effect => effect.From < Time.Now + 0.1f).Select(effect => effect.Name).ToList();
            var heard = Effects.Select(source => source.Clip!.Name).ToList();
            Assert.Equal([], Without(sure, heard));
            Assert.Equal([], Without(heard, possible));
        }
        for (int i = 0; i < 20; i++)
            StepAudio(() => true);
        StepAudio(() => Music.Clip?.Name == music);
        Assert.Equal((music != null, musicVolume / 100f), (Music.IsPlaying, Music.Volume));

        static IEnumerable<string> Without(IEnumerable<string> all, IEnumerable<string> taken)
        {
            // Each taken name removes one equal entry, so numbers count: two "tap" without one
            // "tap" leave one. A plain set difference would miss an effect that plays twice.
            var left = all.ToList();
            foreach (string name in taken)
                left.Remove(name);
            return left;
        }
    }

    public static IEnumerable<TheoryDataRow<int>> Seeds => Enumerable.Range(0, 8).Select(seed => new TheoryDataRow<int>(seed));
}
