/// <summary>
/// Plays sprites frame by frame on the renderer of its object: a range or a named clip of its frame list, once, looped or back and forth.
/// A frame's event calls the <see cref="CallableAttribute">callable</see> method of that name on the components of the parent object.
/// </summary>
[LuaVisible]
public partial class F2Animation : Component
{
    // values of forceFlipX and forceFlipY; any other value mirrors the sprite
    const int MirrorOfFrames = 0;
    const int NotMirrored = 1;

    const int NoClip = -1;
    const int NoFrame = -1;

    /// <summary>As the end of a range, this value means the last of <see cref="sprites"/>.</summary>
    const int LastFrame = -1;

    [Authored]
    public int StartFrame;

    [Authored]
    public int EndFrame = 30;

    [Authored]
    public bool isLoop = true;

    [Authored]
    public bool isYoYo;

    [Authored]
    public bool isPlaying;

    /// <summary>The clip that plays by itself at the start.</summary>
    [Authored]
    public int autoPlayIndex = NoClip;

    [Authored]
    public bool autoPlayLoop;

    [Authored]
    public bool autoPlayYoYo;

    /// <summary>The frame rate of <see cref="Play"/>.</summary>
    [Authored]
    public int oriFrameRate = 16;

    /// <summary>The name of the clip that was started last; "attack" for all attacks.</summary>
    public string playingName = "";
    public int frameRate = 30;

    /// <summary>Seconds per frame.</summary>
    public double frameTime = 1.0 / 30;

    /// <summary>Seconds into the current pass.</summary>
    public double startTime;
    public bool ForwardMode = true;

    /// <summary>The frame shown last; -1 before the first.</summary>
    public int lastIndex = NoFrame;
    public int forceFlipX;
    public int forceFlipY;

    /// <summary>The components that receive the frame events.</summary>
    Component[] selfCtrls = [];

    /// <summary>The last frame of the pass whose event has been fired; before the pass, the frame in front of its first one.</summary>
    int lastEvent = NoFrame;

    /// <summary>Whether a range of one frame, which has nothing to play, still owes the event of that frame.</summary>
    bool owesEvent;

    /// <summary>Grows with each start and stop, so that a step sees when the receiver of an event has taken over.</summary>
    int playCount;

    SpriteRenderer? Renderer => field != null ? field : field = GetComponent<SpriteRenderer>();

    /// <summary>Plays a named clip. Returns false, and changes nothing, when there is no such clip.</summary>
    /// <param name="forceFrameRate">Frames per second; 0 for the clip's own rate.</param>
    /// <param name="forceFlipX">0 leaves both mirrors to the frames, 1 is not mirrored, 2 mirrored.</param>
    public bool PlayByAniName(
        string name,
        bool loop = false,
        bool yoyo = false,
        int forceFrameRate = 0,
        int forceFlipX = 0,
        int forceFlipY = 0
    )
    {
        Init();
        if (!sonAnisDic.TryGetValue(name, out var clip))
            return false;
        playingName = name.Contains(Attack) ? Attack : name;
        this.forceFlipX = forceFlipX;
        this.forceFlipY = forceFlipY;
        PlayForward(clip.start, clip.start + clip.length, loop, yoyo, forceFrameRate != 0 ? forceFrameRate : clip.frame);
        if (forceFlipX != MirrorOfFrames)
            Renderer?.FlipX = forceFlipX != NotMirrored;
        if (forceFlipY != MirrorOfFrames)
            Renderer?.FlipY = forceFlipY != NotMirrored;
        return true;
    }

    /// <summary>Plays the clip at that position of <see cref="aniNamesList"/>; the last one for a position beyond the list.</summary>
    public bool PlayByIndex(int index, bool loop = false, bool yoyo = false, int forceFrameRate = 0, int forceFlipX = 0, int forceFlipY = 0)
    {
        Init();
        autoPlayIndex = Math.Min(index, aniNamesList.Count - 1);
        return autoPlayIndex >= 0 && PlayByAniName(aniNamesList[autoPlayIndex], loop, yoyo, forceFrameRate, forceFlipX, forceFlipY);
    }

    /// <param name="end">The last frame; -1 for the last sprite.</param>
    /// <param name="forceFrameRate">Frames per second; 0 plays the range in one second.</param>
    public void PlayForward(int start, int end, bool loop = false, bool yoyo = false, int forceFrameRate = 0)
    {
        if (end == LastFrame && sprites.Length > 0)
            end = Math.Max(start, sprites.Length - 1);
        Begin(start, end, loop, yoyo, forceFrameRate, forward: true);
        Check();
    }

    /// <param name="start">The frame to start from; 0 for the last sprite.</param>
    public void PlayReverse(int start, int end, bool loop = false, bool yoyo = false, int forceFrameRate = 0)
    {
        if (start == 0 && sprites.Length > 0)
            start = Math.Max(end, sprites.Length - 1);
        Begin(start, end, loop, yoyo, forceFrameRate, forward: false);
        Check();
    }

    /// <summary>Plays all sprites in a loop.</summary>
    public void Play() => Begin(0, Math.Max(sprites.Length - 1, 0), loop: true, yoyo: false, oriFrameRate, forward: true);

    public void StopPlay()
    {
        isPlaying = false;
        owesEvent = false;
        playCount++;
    }

    /// <summary>Stops at one of <see cref="sprites"/>; nothing when there is no such sprite.</summary>
    public void StopAt(int index)
    {
        if (index < 0 || index >= sprites.Length)
            return;
        StopPlay();
        Renderer?.Sprite = sprites[index];
    }

    public void SetLoop(bool loop) => isLoop = loop;

    public void SetYoYo(bool yoyo) => isYoYo = yoyo;

    public void SetStartFrame(int value, int forceFrameRate = 0)
    {
        StartFrame = value;
        ReCaulFrameRate(forceFrameRate);
    }

    public void SetEndFrame(int value, int forceFrameRate = 0)
    {
        EndFrame = value;
        ReCaulFrameRate(forceFrameRate);
    }

    /// <summary>Sets the frame rate; 0 for the rate that plays the range in one second.</summary>
    public void ReCaulFrameRate(int forceFrameRate = 0)
    {
        frameRate = forceFrameRate != 0 ? forceFrameRate : Math.Abs(StartFrame - EndFrame);
        frameTime = 1.0 / frameRate;
    }

    public void ResetFrameRate(int rate)
    {
        if (rate > 0)
            ReCaulFrameRate(rate);
    }

    /// <summary>Sets the speed in passes per second. <see cref="frameRate"/> keeps its value.</summary>
    public void SetSpeed(float speed) => frameTime = 1.0 / Math.Max(1, (int)(Math.Abs(StartFrame - EndFrame) * speed));

    /// <summary>Stops an animation that has at most one frame, and shows that frame. Its event follows with the next step.</summary>
    public void Check()
    {
        if (Renderer is not { } renderer || sprites.Length == 0)
        {
            StopPlay();
            return;
        }
        if (sprites.Length == 1)
            StopAt(0);
        if (StartFrame != EndFrame)
            return;
        StopPlay();
        owesEvent = true;
        if (StartFrame >= 0 && StartFrame < sprites.Length)
            renderer.Sprite = sprites[StartFrame];
        Show(StartFrame);
    }

    /// <summary>Looks up the receivers of events; unless forced, only when none are known.</summary>
    public void CheckMono(bool force = false)
    {
        if (force || selfCtrls.Length == 0)
            selfCtrls = Transform.Parent?.GameObject.GetComponents<Component>() ?? [];
    }

    /// <summary>Returns the topmost ancestor.</summary>
    public Transform FindBaseParent(Transform transform) => transform.Parent is { } parent ? FindBaseParent(parent) : transform;

    public void GetAllSprites()
    {
        if (Transform.Parent == null)
            LoggerHelper.Error("当前脚本对象错误。");
    }

    /// <summary>Advances the animation by this frame's time.</summary>
    public void UpdateSprite()
    {
        if (owesEvent)
        {
            owesEvent = false;
            FireEventsUpTo(StartFrame);
        }
        if (!isPlaying)
            return;
        startTime += Time.Delta;
        int low = Math.Min(StartFrame, EndFrame);
        int high = Math.Max(StartFrame, EndFrame);
        double step = Math.Max(0, startTime / frameTime);
        if (step >= high - low + 1.0)
        {
            // a slow frame may have jumped over the end: no event of the pass is lost
            int play = playCount;
            Reach(ForwardMode ? high : low);
            if (play != playCount || !Turn())
                return;
            step = 0;
        }
        Reach(ForwardMode ? low + (int)step : high - (int)step);
    }

    protected override void OnStart() => Init();

    protected override void OnUpdate() => UpdateSprite();

    void Begin(int start, int end, bool loop, bool yoyo, int forceFrameRate, bool forward)
    {
        Init();
        StartFrame = start;
        EndFrame = end;
        ReCaulFrameRate(forceFrameRate);
        isLoop = loop;
        isYoYo = yoyo;
        ForwardMode = forward;
        startTime = 0;
        isPlaying = true;
        owesEvent = false;
        playCount++;
        // the first frame is shown now: a range of one frame is not drawn again
        BeginPass();
        Show(forward ? Math.Min(start, end) : Math.Max(start, end));
        // look the event receivers up again: a pooled model gets a new controller with each use
        if (eventDic.Count > 0)
            CheckMono(force: true);
    }

    /// <summary>Ends a pass: stops, loops or turns around. Returns whether the next pass shows its first frame at once.</summary>
    bool Turn()
    {
        if (!isLoop)
        {
            StopPlay();
            return false;
        }
        startTime = 0;
        if (isYoYo)
        {
            // the frame at the turn belongs to both passes, and has had its event
            ForwardMode = !ForwardMode;
            return false;
        }
        BeginPass();
        return true;
    }

    void BeginPass() => lastEvent = ForwardMode ? Math.Min(StartFrame, EndFrame) - 1 : Math.Max(StartFrame, EndFrame) + 1;

    void Reach(int index)
    {
        if (index < 0 || index >= realSprList.Count)
            return;
        int play = playCount;
        FireEventsUpTo(index);
        if (play == playCount && index != lastIndex)
            Show(index);
    }

    /// <summary>Shows a frame of the frame list, with its mirror.</summary>
    void Show(int index)
    {
        if (index < 0 || index >= realSprList.Count)
            return;
        lastIndex = index;
        Renderer?.Sprite = realSprList[index].sprite;
        TakeMirrorOf(realSprList[index]);
    }

    /// <summary>Fires the events of a step, with those of the frames that it skips, until a receiver takes over.</summary>
    void FireEventsUpTo(int index)
    {
        int play = playCount;
        int direction = ForwardMode ? 1 : -1;
        // scripts may also set the range and the time by hand, without a call that begins a pass
        bool isOfThisPass = lastEvent >= Math.Min(StartFrame, EndFrame) - 1 && lastEvent <= Math.Max(StartFrame, EndFrame) + 1;
        if (!isOfThisPass || (index - lastEvent) * direction < 0)
            BeginPass();
        while (play == playCount && (index - lastEvent) * direction > 0)
        {
            lastEvent += direction;
            if (eventDic.TryGetValue(lastEvent, out string? method))
                Fire(method);
        }
    }

    void Fire(string method)
    {
        foreach (var receiver in selfCtrls)
        {
            if (
                receiver == null
                || ComponentRegistry.Find(receiver.GetType())?.Methods.GetValueOrDefault(method) is not { ArgumentType: null } callable
            )
                continue;
            try
            {
                callable.Call(receiver, null);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{receiver.GetType().Name}.{method} of '{receiver.Name}'");
            }
        }
    }

    void TakeMirrorOf(F2SpriteInfo frame)
    {
        if (forceFlipX != MirrorOfFrames || Renderer is not { } renderer)
            return;
        renderer.FlipX = frame.flipX;
        renderer.FlipY = frame.flipY;
    }
}
