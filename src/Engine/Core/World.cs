namespace Engine;

/// <summary>The one world of the process.</summary>
public static class World
{
    static readonly List<Transform> roots = [];

    /// <summary>Runs one whole frame, with or without a window.</summary>
    public static void Step(float seconds) => Step(seconds, seconds);

    /// <summary>Resets the world to empty; called before each test.</summary>
    public static void Reset()
    {
        MainThread.Claim();
        // destroy callbacks may make new objects, though not for ever
        for (int round = 0; round < 100 && roots.Count > 0; round++)
            foreach (var root in roots.ToArray())
                root.GameObject.DestroyNow();
        roots.Clear();
        QuitRequested = false;
        Tasks.Reset();
        DelayedCalls.Reset();
        Tweens.Reset();
        DestroyQueue.Reset();
        Passes.Reset();
        MainThread.Reset();
        Time.Reset();
        Excess.Reset();
        Failures.Reset();
        Scenes.Reset();
        Bundle.Reset();
        Assets.Reset();
        InputFrame.Reset();
        PointerFrame.Reset();
        AnimationFrame.Reset();
        ParticleFrame.Reset();
        CanvasFrame.Reset();
        CameraFrame.Reset();
        GuiFrame.Reset();
    }

    /// <summary>
    /// Ends the owner's tasks, delayed calls and tweens; for a scene object also those of its components and descendants.
    /// </summary>
    public static void EndAllFor(EngineObject owner)
    {
        if (owner is Transform t)
            owner = t.GameObject;
        Tweens.KillAll(owner);
        if (owner is Component c)
            c.EndAll();
        if (owner is not GameObject x)
            return;
        Tweens.KillAll(x.Transform);
        foreach (var own in x.Components)
            EndAllFor(own);
        for (int i = 0; i < x.Transform.ChildCount; i++)
            EndAllFor(x.Transform.GetChild(i).GameObject);
    }

    /// <summary>Asks the program to end after this frame.</summary>
    public static void Quit() => QuitRequested = true;

    internal static bool QuitRequested { get; private set; }

    /// <summary>Runs a frame whose scaled clocks may advance less than the real time: the program's loop caps them after a stall.</summary>
    internal static void Step(float seconds, float realSeconds)
    {
        MainThread.Claim();
        Time.Advance(seconds, realSeconds);

        Guard(InputFrame.Begin);
        MainThread.Run();
        Guard(PointerFrame.Run);
        Passes.Start();
        while (Time.TakeFixedStep())
        {
            Passes.Run(Callback.FixedUpdate);
            Tasks.Run(Wait.FixedStep);
        }
        Passes.Run(Callback.Update);
        Tasks.Run();
        DelayedCalls.Run();
        DestroyQueue.Tick();
        Tweens.Run();
        Guard(AnimationFrame.Run);
        Guard(ParticleFrame.Run);
        Passes.Run(Callback.LateUpdate);
        DestroyQueue.Run();

        Guard(CanvasFrame.Run);
        Guard(CameraFrame.Draw);
        Guard(GuiFrame.Run);
        Tasks.Run(Wait.EndOfFrame);
        Guard(CameraFrame.Present);
        DestroyQueue.Run();
    }

    /// <summary>Tells all components that the window gained or lost the focus.</summary>
    internal static void TellFocus(bool focused) => Passes.Run(Callback.AppFocus, focused);

    internal static void TellPause(bool paused) => Passes.Run(Callback.AppPause, paused);

    /// <summary>
    /// Calls every <see cref="Component.OnQuit"/>: the only notice that objects get of the program's end. No object is destroyed.
    /// </summary>
    public static void TellQuit() => Passes.Run(Callback.Quit);

    /// <summary>Asks the components whether the window may close; returns false when one refuses.</summary>
    internal static bool AskQuit() => Passes.Run(Callback.QuitRequest, true);

    /// <summary>Calls every <see cref="Component.OnGUI"/>.</summary>
    internal static void CallGui() => Passes.Run(Callback.GUI);

    internal static List<Transform> RootTransforms => roots;

    internal static void AddRoot(Transform root) => roots.Add(root);

    static void Guard(Action part)
    {
        try
        {
            part();
        }
        catch (Exception e)
        {
            Log.Exception(e, part.Method.DeclaringType?.Name);
        }
    }
}
