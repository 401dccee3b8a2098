namespace Engine.Tests;

/// <summary>Without a window sounds play in silence, by the frame's time.</summary>
public class SoundTests : FolderTest
{
    static AudioClip Tone(float seconds)
    {
        var file = new MemoryStream();
        var w = new BinaryWriter(file);
        int bytes = (int)(seconds * 8000) * 2;
        w.Write("RIFF"u8); w.Write(36 + bytes); w.Write("WAVEfmt "u8); w.Write(16); w.Write((short)1); w.Write((short)1);
        w.Write(8000); w.Write(16000); w.Write((short)2); w.Write((short)16); w.Write("data"u8); w.Write(bytes);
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
        Assert.Equal(0.8f, source.Time, 3);
        World.Step(0.2f);
        Assert.Equal((false, 0), (source.IsPlaying, source.Time));
    }

    [Fact]
    public void Loops_go_on_until_the_object_is_hidden()
    {
        source.Loop = true;
        source.Play();
        for (int i = 0; i < 25; i++) World.Step(0.1f);
        Assert.Equal(0.5f, source.Time, 3);
        source.GameObject.SetActive(false);
        Assert.False(source.IsPlaying);
        source.GameObject.SetActive(true);
        Assert.False(source.IsPlaying);
    }

    [Fact]
    public void A_clip_that_was_given_up_loads_again_when_it_is_played()
    {
        source.Clip!.Unload();
        Assert.Equal(ClipState.NotLoaded, source.Clip.State);
        source.Play();
        Assert.True(source.IsPlaying);
        StepUntil(() => source.Time > 0);
    }
}
