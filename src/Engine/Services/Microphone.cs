/*
 * Lets SDL collect the microphone's samples in an audio stream, where they stay unread until Stop
 * takes them all at once and destroys the stream.
 */
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>A running recording of the computer's default microphone: one channel, 16 bits.</summary>
public sealed unsafe class Microphone : IRecording
{
    public const int SampleRate = 16_000;

    /// <summary>
    /// Null after Stop, so that a second Stop returns an empty array.
    /// </summary>
    SDL_AudioStream* stream;

    /// <summary>Starts recording. Returns null when there is no microphone.</summary>
    public static IRecording? Start()
    {
        if (!GameWindow.IsOpen || !SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            return null;
        var format = new SDL_AudioSpec
        {
            format = SDL_AudioFormat.SDL_AUDIO_S16LE,
            channels = 1,
            freq = SampleRate,
        };
        var stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_RECORDING, &format, null, 0);
        if (stream == null)
            return null;
        // SDL opens the device paused; without this call nothing would be recorded.
        SDL_ResumeAudioStreamDevice(stream);
        return new Microphone { stream = stream };
    }

    public short[] Stop()
    {
        if (stream == null)
            return [];
        SDL_PauseAudioStreamDevice(stream);
        // Makes samples available that the stream still holds back for converting the rate.
        SDL_FlushAudioStream(stream);
        // A failure gives -1, which counts as no bytes; one second of sound takes 32,000.
        var bytes = new byte[Math.Max(0, SDL_GetAudioStreamAvailable(stream))];
        int read;
        fixed (byte* start = bytes)
            read = SDL_GetAudioStreamData(stream, (nint)start, bytes.Length);
        SDL_DestroyAudioStream(stream);
        stream = null;
        return MemoryMarshal.Cast<byte, short>(bytes.AsSpan(0, Math.Max(0, read))).ToArray();
    }
}
