using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>The computer's sound output, opened when the first sound plays. A thread of its own keeps all voices filled.</summary>
internal static unsafe class SoundDevice
{
    /// <summary>
    /// The device cuts its sum off at full scale after each voice, so voices are mixed this many times quieter than they are heard.
    /// </summary>
    public const float Headroom = 64;

    /// <summary>
    /// The size of the device's buffer. A garbage collection stops the device's thread in <see cref="FinishMix"/>, and is heard if it
    /// outlasts a buffer. This is about 45 ms, twice the usual size; a larger buffer would make sounds late.
    /// </summary>
    const string BufferFrames = "2048";
    const int RefillMs = 20;
    static readonly SoftLimit limit = new();
    static readonly List<StreamVoice> voices = [];
    static SDL_AudioDeviceID device;
    static bool tried;

    public static Voice Play(AudioClip clip, ISoundSource source, float start)
    {
        if (!tried)
            Open();
        if (device == 0)
        {
            source.Dispose();
            return new SilentVoice(clip.Length, start);
        }
        var voice = new StreamVoice(device, source, start);
        lock (voices)
            voices.Add(voice);
        return voice;
    }

    static void Open()
    {
        // no window: a test or a tool; nobody listens to pictures that are drawn without a display either
        if (!GameWindow.IsOpen || SDL_GetCurrentVideoDriver() == "offscreen")
            return;
        tried = true;
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, BufferFrames);
        if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            device = SDL_OpenAudioDevice(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, null);
        if (device == 0 || !SDL_SetAudioPostmixCallback(device, &FinishMix, 0))
        {
            Log.Warning("No sound: " + SDL_GetError());
            device = 0;
            return;
        }
        new Thread(Refill) { IsBackground = true, Name = "sound" }.Start();
    }

    /// <summary>Raises the sum of all voices to its real level and limits it. Called on the device's own thread.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void FinishMix(nint _, SDL_AudioSpec* spec, float* buffer, int bytes)
    {
        var mix = new Span<float>(buffer, bytes / sizeof(float));
        foreach (ref float sample in mix)
            sample *= Headroom;
        limit.Apply(mix, spec->channels, spec->freq);
    }

    static void Refill()
    {
        while (true)
        {
            lock (voices)
            {
                foreach (var voice in voices)
                    voice.Fill();
                voices.RemoveAll(v => v.IsOver);
            }
            Thread.Sleep(RefillMs);
        }
    }
}
