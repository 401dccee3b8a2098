using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>One playing sound. The sound device mixes the voices; without a device a voice only advances its position.</summary>
internal abstract class Voice
{
    public bool Loop { get; set; }
    public bool IsOver { get; protected set; }

    /// <summary>The playback position in seconds.</summary>
    public abstract float Position { get; }

    /// <summary>Sets gain, pitch and pan of the playing sound.</summary>
    public abstract void Set(float gain, float pitch, float pan);
    public abstract void Pause(bool on);
    public abstract void Stop();

    /// <summary>Advances a voice that follows the game's clock. Called once a frame.</summary>
    public virtual void Advance(float seconds) { }
}

/// <summary>A voice without output, for tests and computers without sound: the position advances by the frame time.</summary>
internal sealed class SilentVoice(float length, float start) : Voice
{
    float position = start;
    float pitch = 1;
    bool paused;

    public override float Position => position;

    public override void Set(float gain, float pitch, float pan) => this.pitch = pitch;

    public override void Pause(bool on) => paused = on;

    public override void Stop() => IsOver = true;

    public override void Advance(float seconds)
    {
        if (paused || IsOver)
            return;
        position += seconds * pitch;
        if (position < length)
            return;
        if (Loop && length > 0)
            position %= length;
        else
            Stop();
    }
}

/// <summary>A stream into the sound device, kept filled by a background thread. Pan is written into the samples.</summary>
internal sealed unsafe class StreamVoice : Voice
{
    /// <summary>The seconds of sound that are queued ahead; a longer stall of the refilling thread is heard.</summary>
    const float SecondsAhead = 0.15f;
    const int FrameBytes = 8;

    readonly Lock gate = new();
    readonly SDL_AudioDeviceID device;
    readonly ISoundSource source;
    readonly float[] read = new float[4096];
    readonly float[] stereo = new float[8192];
    SDL_AudioStream* stream;
    float pitch = 1;
    float pan;
    long written;
    bool paused;
    bool ended;

    public StreamVoice(SDL_AudioDeviceID device, ISoundSource source, float start)
    {
        this.device = device;
        this.source = source;
        var spec = new SDL_AudioSpec
        {
            format = SDL_AudioFormat.SDL_AUDIO_F32LE,
            channels = 2,
            freq = source.Rate,
        };
        stream = SDL_CreateAudioStream(&spec, null);
        // before it is bound, a stream has no output format and refuses data
        if (stream == null || !SDL_BindAudioStream(device, stream))
        {
            Log.Error("A sound cannot be played: " + SDL_GetError());
            Stop();
            return;
        }
        // the device may play the voice before its first Set, and a stream's own gain of 1 is Headroom times too loud
        SDL_SetAudioStreamGain(stream, 0);
        written = (long)(start * source.Rate);
        if (written > 0)
            source.Seek((int)written);
    }

    public override float Position
    {
        get
        {
            lock (gate)
                return stream == null ? 0 : (written - SDL_GetAudioStreamQueued(stream) / FrameBytes) / (float)source.Rate;
        }
    }

    public override void Set(float gain, float pitch, float pan)
    {
        lock (gate)
        {
            this.pitch = Math.Clamp(pitch, 0.01f, 100);
            this.pan = Math.Clamp(pan, -1, 1);
            if (stream == null)
                return;
            SDL_SetAudioStreamGain(stream, gain / SoundDevice.Headroom);
            SDL_SetAudioStreamFrequencyRatio(stream, this.pitch);
        }
    }

    public override void Pause(bool on)
    {
        lock (gate)
        {
            if (stream == null || paused == on)
                return;
            paused = on;
            if (on)
                SDL_UnbindAudioStream(stream);
            else
                SDL_BindAudioStream(device, stream);
        }
    }

    public override void Stop()
    {
        lock (gate)
        {
            IsOver = true;
            if (stream != null)
                SDL_DestroyAudioStream(stream);
            stream = null;
            source.Dispose();
        }
    }

    /// <summary>Tops the stream up, and stops the voice at its end. Called on the refilling thread of <see cref="SoundDevice"/>.</summary>
    public void Fill()
    {
        lock (gate)
        {
            if (stream == null || paused)
                return;
            try
            {
                while (!ended && SDL_GetAudioStreamQueued(stream) < source.Rate * FrameBytes * SecondsAhead * pitch)
                    ended = !WriteMore();
            }
            catch (Exception e)
            {
                // nothing else on this thread would catch the exception
                Log.Error("A damaged sound ends: " + e.Message);
                Stop();
                return;
            }
            if (ended && SDL_GetAudioStreamAvailable(stream) == 0)
                Stop();
        }
    }

    bool WriteMore()
    {
        int channels = source.Channels;
        int frames = source.Read(read, read.Length / channels);
        if (frames == 0 && Loop)
        {
            source.Seek(0);
            written = SDL_GetAudioStreamQueued(stream) / FrameBytes; // the queued frames still belong to the previous loop
            frames = source.Read(read, read.Length / channels);
        }
        if (frames == 0)
        {
            SDL_FlushAudioStream(stream);
            return false;
        }
        float left = Math.Min(1, 1 - pan);
        float right = Math.Min(1, 1 + pan);
        for (int i = 0; i < frames; i++)
        {
            stereo[i * 2] = read[i * channels] * left;
            stereo[i * 2 + 1] = read[i * channels + (channels > 1 ? 1 : 0)] * right;
        }
        written += frames;
        fixed (float* p = stereo)
            return SDL_PutAudioStreamData(stream, (nint)p, frames * FrameBytes);
    }
}
