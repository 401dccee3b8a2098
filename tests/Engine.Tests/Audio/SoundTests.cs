/*
 * Plays clips through an AudioSource and checks its clock, its state and the errors of broken
 * sounds. The constructor makes a source with a loaded clip of one second, and World.Step then
 * moves its time forward. Loading goes on beside the frames, so tests wait for a clip's state with
 * StepUntil before they rely on it. One test goes around the source and fills a StreamVoice
 * directly.
 */
using SDL;
using static SDL.SDL3;

namespace Engine.Tests;

/// <summary>Without a window sounds play in silence, by the frame's time.</summary>
public class SoundTests : FolderTest
{
    /// <summary>
    /// Builds a WAV file in memory: one channel, 8000 samples a second, 16 bits each, all zero. One
    /// second is thus 16,000 bytes of sound.
    /// </summary>
    static AudioClip Tone(float seconds)
    {
        var file = new MemoryStream();
        var w = new BinaryWriter(file);
        int bytes = (int)(seconds * 8000) * 2;
        w.Write("RIFF"u8);
        // Counts the bytes after this field: 4 for WAVE, 24 for the format chunk and 8 for the
        // head of the data chunk, then the data.
        w.Write(36 + bytes);
        w.Write("WAVEfmt "u8);
        w.Write(16);
        w.Write((short)1);
        w.Write((short)1);
        w.Write(8000);
        w.Write(16000);
        w.Write((short)2);
        w.Write((short)16);
        w.Write("data"u8);
        w.Write(bytes);
        w.Write(new byte[bytes]);
        return AudioClip.FromBytes(file.ToArray(), "tone");
    }

    readonly AudioSource source;

    public SoundTests()
    {
        source = new GameObject("sound").AddComponent<AudioSource>();
        source.Clip = Tone(1);
        StepUntil(() => source.Clip.State == ClipState.Loaded);
    }

    [Fact]
    public void A_sound_runs_pauses_and_ends()
    {
        Assert.Equal(1, source.Clip!.Length, 3);
        source.Play();
        World.Step(0.4f);
        Assert.Equal((true, 0.4f), (source.IsPlaying, source.Time));
        source.Pause();
        World.Step(0.4f);
        Assert.Equal((false, 0.4f), (source.IsPlaying, source.Time));
        source.Play();
        source.Pitch = 2;
        World.Step(0.2f);
        // At pitch 2 a step of 0.2 s moves the sound by 0.4 s, from 0.4 to 0.8.
        Assert.Equal(0.8f, source.Time, 3);
        World.Step(0.2f);
        // Another 0.4 s would lead to 1.2, past the end of the clip, so the sound stops and its
        // time returns to 0.
        Assert.Equal((false, 0), (source.IsPlaying, source.Time));
        source.Time = 0.5f;
        source.Play();
        // Play starts from a time that was set beforehand, not from the beginning.
        Assert.Equal(0.5f, source.Time);
    }

    [Fact]
    public void Loops_go_on_until_the_object_is_hidden()
    {
        source.Loop = true;
        source.Play();
        for (int i = 0; i < 25; i++)
            World.Step(0.1f);
        // 25 steps of 0.1 s make 2.5 s, which is two whole rounds of the clip and half of a third.
        Assert.Equal(0.5f, source.Time, 3);
        source.GameObject.SetActive(false);
        Assert.False(source.IsPlaying);
        source.GameObject.SetActive(true);
        // Showing the object again does not resume a sound that hiding it has ended.
        Assert.False(source.IsPlaying);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Compressed_sounds_play_whole_and_cut_off_ones_give_one_error(bool stream)
    {
        ExpectError("Sound 'cut' cannot be read");
        using var resource = GetType().Assembly.GetManifestResourceStream("tone.ogg")!;
        var file = new byte[resource.Length];
        resource.ReadExactly(file);
        var whole = AudioClip.FromBytes(file, "whole", stream);
        // Without its last 50 bytes the file's last page is incomplete.
        var cut = AudioClip.FromBytes(file[..^50], "cut", stream);
        StepUntil(() => whole.State == ClipState.Loaded && cut.State == ClipState.Failed);
        Assert.Equal(1, whole.Length, 2);
        Assert.Contains("'cut'", Assert.Single(Errors));
        using var sound = whole.Open()!;
        Assert.True(sound.Read(new float[800], 800) > 0);
        source.Clip = cut;
        source.Play();
        Assert.False(source.IsPlaying);
    }

    /// <summary>The audio device's thread has no caller that could catch an exception.</summary>
    [Fact]
    public unsafe void A_sound_that_fails_while_it_plays_ends()
    {
        ExpectError("on purpose");
        // The dummy driver needs no sound card. The hint has to be set before the audio subsystem
        // starts, which is when the driver is chosen.
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy");
        Assert.True(SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO));
        var voice = new StreamVoice(SDL_OpenAudioDevice(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, null), new Damaged(), 0);
        // Called here on the test's own thread, so an exception that Fill let through would fail
        // the test.
        voice.Fill();
        Assert.True(voice.IsOver);
        Assert.Single(Errors);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    sealed class Damaged : ISoundSource
    {
        public int Rate => 8000;
        public int Channels => 1;

        public int Read(float[] into, int frames) => throw new InvalidDataException("on purpose");

        public void Seek(int frame) { }

        public void Dispose() { }
    }

    [Fact]
    public void A_clip_that_was_given_up_loads_again_when_it_is_played()
    {
        source.Clip!.Unload();
        Assert.Equal(ClipState.NotLoaded, source.Clip.State);
        source.Play();
        // The source counts as playing at once, though its time stands still until the clip has
        // loaded again.
        Assert.True(source.IsPlaying);
        StepUntil(() => source.Time > 0);
    }
}
