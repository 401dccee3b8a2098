using kq.evt;
using kq.res;

namespace kq.util;

/// <summary>
/// One looping piece of music, and any number of short effects on pooled sources. A sound is asked for by its file name; its clip
/// lies in the bundle of that name. Volumes are 0 to 100.
/// </summary>
public class AudioManager
{
    const string MUSIC_VALUE_SET = "MUSIC_VALUE_SET";
    const string SOUND_VALUE_SET = "SOUND_VALUE_SET";
    const string SOUND_PATH = "sound/";
    const float MusicPitch = 1;

    static AudioManager? instance;

    AudioSource? bgMusic;
    GameObject? root;
    GameObject? effectroot;
    float musicNum = 0.1f;
    float soundNum = 0.4f;
    string? curBgMusic;

    /// <summary>
    /// The music that was asked for since the last piece began, in order. The latest piece that can be loaded will play, and an earlier one
    /// must not be heard before it.
    /// </summary>
    readonly List<AskedMusic> askedMusic = [];

    /// <summary>How often the effects were stopped. An effect whose clip was asked for before the last stop does not start any more.</summary>
    int effectStops;
    bool silenceBG;
    bool silenceEffect;
    readonly ObjectPool<AudioSource> pool;

    /// <summary>The clips by file name. A null clip could not be preloaded and is not asked for again.</summary>
    readonly Dictionary<string, AudioClip?> audioClipDic = [];
    readonly List<DelayedSound> delayed = [];

    /// <summary>Effects whose clip is still being decoded.</summary>
    readonly List<AudioClip> decoding = [];

    readonly record struct DelayedSound(string name, float time);

    sealed class AskedMusic(string name)
    {
        public readonly string name = name;

        /// <summary>Null until its bundle has loaded.</summary>
        public AudioClip? clip;
    }

    AudioManager() => pool = new ObjectPool<AudioSource>(Create, _ => { }); // without a cleaner, the pool's Clear does nothing

    public static AudioManager Instance() => instance ??= new AudioManager();

    public static AudioManager? GetInst() => instance;

    /// <summary>Creates the audio sources anew and forgets what the last run was playing.</summary>
    public void Init()
    {
        Messenger.AddListener<string, float>(AudioEventType.PLAY_SOUND, onPlaySound);
        Messenger.AddListener<string>(AudioEventType.PLAY_BG, PlayBG);
        Messenger.AddListener<LuaTableRef>(AudioEventType.PLAY_LUA_SOUND, OnLuaSound);
        Messenger.AddListener(AudioEventType.STOP_LUA_SOUND, StopAudio);
        Messenger.AddListener<LuaTableRef>(AudioEventType.PLAY_LUA_BG, OnLuaBG);
        clearAudioClipDic();
        delayed.Clear();
        decoding.Clear();
        curBgMusic = null;
        askedMusic.Clear();
        if (root != null)
            EngineObject.Destroy(root);
        MakeSources();
        if (!Prefs.Has(MUSIC_VALUE_SET))
            return;
        musicNum = Prefs.GetInt(MUSIC_VALUE_SET) / 100f;
        soundNum = Prefs.GetInt(SOUND_VALUE_SET) / 100f;
    }

    /// <summary>Plays the music and effects whose delay is over or whose clip has been decoded. Call once a frame.</summary>
    public void Update()
    {
        StartAskedMusic();
        for (int i = 0; i < delayed.Count; i++)
        {
            var item = delayed[i];
            if (item.time > Time.Now)
                continue;
            delayed.RemoveAt(i--);
            PlaySound(item.name);
        }
        for (int i = 0; i < decoding.Count; i++)
        {
            var clip = decoding[i];
            if (clip.State == ClipState.Loading)
                continue;
            decoding.RemoveAt(i--);
            if (clip.State == ClipState.Loaded)
                PlayAudio(clip, null, soundNum, 1, false);
        }
    }

    public void clearAudioClipDic()
    {
        audioClipDic.Clear();
        pool.Clear();
    }

    // music
    public void PlayBG(string fileName)
    {
        if (IsNone(fileName))
            return;
        if (fileName == curBgMusic)
        {
            askedMusic.Clear();
            return;
        }
        var asked = new AskedMusic(fileName);
        askedMusic.Add(asked);
        GetAndPlay(fileName, clip => OnMusicLoaded(asked, clip));
    }

    public void StopBG()
    {
        if (bgMusic != null)
            bgMusic.Stop();
    }

    public void SetMusicVolume(int val)
    {
        musicNum = val / 100f;
        ResetBGVolume();
    }

    public void ResetBGVolume()
    {
        if (bgMusic != null)
            bgMusic.Volume = silenceBG ? 0 : musicNum;
    }

    // effects
    public void onPlaySound(string fileName, float delay)
    {
        if (delay == 0)
            PlaySound(fileName);
        else
            delayed.Add(new DelayedSound(fileName, Time.Now + delay));
    }

    public void PlaySound(string fileName)
    {
        int stops = effectStops;
        GetAndPlay(
            fileName,
            clip =>
            {
                if (clip == null)
                {
                    // the failure is not cached: the sound's bundle may be downloaded later
                    LoggerHelper.Debug($"Load Sound is error,The path is:{fileName}");
                    return;
                }
                audioClipDic[fileName] = clip;
                if (stops == effectStops)
                    PlayAudio(clip, null, soundNum, 1, false);
            }
        );
    }

    /// <summary>Plays a clip as an effect. A clip that is still being decoded plays as soon as it is ready.</summary>
    public void PlayAudio(AudioClip clip, Transform? emitter, float volume, float pitch, bool loop)
    {
        var state = clip.State; // read once: a worker changes the state
        if (state == ClipState.Loading)
            decoding.Add(clip);
        if (state != ClipState.Loaded || effectroot == null)
            return;
        var source = TakeSource();
        if (emitter != null)
            source.Transform.SetParent(emitter, false);
        Play(source, clip, volume, pitch, loop, 0, 0);
        // the object's name stores the id of the timer that frees the source
        uint timer = TimerManager.AddTimer((uint)MathF.Ceiling(clip.Length) * 1000, 0, SetTimeOut, source);
        source.GameObject.Name = timer.ToString();
    }

    /// <summary>Stops every effect, also the effects that wait for their clip.</summary>
    public void StopAudio()
    {
        effectStops++;
        decoding.Clear();
        if (effectroot == null)
            return;
        foreach (var source in effectroot.GetComponentsInChildren<AudioSource>(true))
            if (source.Clip != null)
                SetTimeOut(source);
    }

    public void SetSoundVolume(int val) => soundNum = val / 100f;

    /// <summary>Preloads clips and calls back once, when all have arrived, failed or been skipped.</summary>
    public void PreLoadSound(string[] fileNames, Action? loadOver)
    {
        LoggerHelper.Debug($"PreloadAudio m_nPreLoadTotalCount= {fileNames.Length}");
        int waiting = 1;
        foreach (string name in fileNames)
        {
            if (IsNone(name) || audioClipDic.ContainsKey(name))
                continue;
            waiting++;
            Load(
                name,
                clip =>
                {
                    audioClipDic[name] = clip;
                    End();
                }
            );
        }
        End();

        void End()
        {
            if (--waiting == 0)
                loadOver?.Invoke();
        }
    }

    /// <summary>Mutes or unmutes music, effects or both; the mode is an <see cref="AuidoSilenceMode"/>.</summary>
    public void onSilence(int mode, bool b)
    {
        if (mode is AuidoSilenceMode.All or AuidoSilenceMode.BGSound)
            silenceBG = b;
        if (mode is AuidoSilenceMode.All or AuidoSilenceMode.EffectSound)
            silenceEffect = b;
        ResetBGVolume();
        effectroot?.SetActive(!silenceEffect);
    }

    public void Play(AudioSource source, AudioClip clip, float volume, float pitch, bool loop, int priority, float pan)
    {
        source.Clip = clip;
        source.Volume = volume;
        source.Pitch = pitch;
        source.Loop = loop;
        source.Priority = priority;
        source.Pan = pan;
        source.SpatialBlend = 0;
        if (!source.IsPlaying)
            source.Play();
    }

    void OnLuaSound(LuaTableRef sound)
    {
        using (sound)
        {
            StopAudio();
            onPlaySound(sound.Get("fileName")?.ToString() ?? "", Convert.ToSingle(sound.Get("delay") ?? 0));
        }
    }

    void OnLuaBG(LuaTableRef music)
    {
        using (music)
            PlayBG(music.Get("fileName")?.ToString() ?? "");
    }

    void OnMusicLoaded(AskedMusic asked, AudioClip? clip)
    {
        asked.clip = clip;
        if (clip == null)
            DropMusic(asked);
        StartAskedMusic();
    }

    /// <summary>Starts the music that was asked for last, once it has been decoded. What plays goes on until then.</summary>
    void StartAskedMusic()
    {
        while (askedMusic is [.., { clip: { } clip } latest] && bgMusic != null)
        {
            var state = clip.State; // read once: a worker changes the state
            if (state == ClipState.Loading)
                return;
            if (state == ClipState.Failed)
            {
                DropMusic(latest);
                continue;
            }
            askedMusic.Clear();
            curBgMusic = latest.name;
            Play(bgMusic, clip, musicNum, MusicPitch, true, 256, 0);
        }
    }

    void DropMusic(AskedMusic asked)
    {
        LoggerHelper.Debug($"Load BGMusic is error,The path is:{asked.name}");
        askedMusic.Remove(asked);
    }

    void MakeSources()
    {
        root = new GameObject("soundroot");
        root.AddComponent<AudioListener>();
        NoDestroyRoot.Add(root);
        var music = new GameObject("BGMusic");
        music.Transform.SetParent(root.Transform, false);
        bgMusic = music.AddComponent<AudioSource>();
        bgMusic.SpatialBlend = 0;
        effectroot = new GameObject("effectroot");
        effectroot.Transform.SetParent(root.Transform, false);
        effectroot.SetActive(!silenceEffect);
    }

    AudioSource TakeSource()
    {
        AudioSource? source;
        do source = pool.GetObject();
        while (source == null); // a pooled source may have been destroyed with the object that it was played on
        source.Enabled = true;
        return source;
    }

    AudioSource Create()
    {
        var sound = new GameObject("sound");
        sound.Transform.SetParent(effectroot!.Transform, false);
        return sound.AddComponent<AudioSource>();
    }

    void SetTimeOut(AudioSource source)
    {
        if (source == null)
            return;
        if (uint.TryParse(source.GameObject.Name, out uint timer))
            TimerManager.DelTimer(timer);
        source.Stop();
        source.Clip = null;
        source.Enabled = false;
        pool.DisposeObject(source);
    }

    static bool IsNone(string? fileName) => fileName is null or "" or "0";

    void GetAndPlay(string fileName, Action<AudioClip?> callback)
    {
        if (IsNone(fileName))
            return;
        if (audioClipDic.TryGetValue(fileName, out var clip))
            callback(clip);
        else
            Load(fileName, callback);
    }

    static void Load(string fileName, Action<AudioClip?> callback)
    {
        string stem = fileName.Split('.')[0];
        AssetLoader2.Instance?.LoadUIAsync(
            (SOUND_PATH + stem + ".vaskel").ToLowerInvariant(),
            stem,
            typeof(AudioClip),
            (clip, _) => callback(clip as AudioClip)
        );
    }
}
