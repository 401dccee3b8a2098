using Engine;

/// <summary>
/// Runs the program on a driven clock: frames of 1/30 s follow each other without a pause, and no time passes while workers or sockets
/// are busy. So a run is short, and the same on a loaded machine. Only frames that somebody looks at are drawn.
/// </summary>
sealed class DrivenGame
{
    const int FramesASecond = 30;

    long frames;

    /// <summary>The clock of the client's timers; hand this clock to whatever else has to keep step.</summary>
    public HandClock Clock { get; } = new();

    /// <summary>Runs the game like <see cref="GameWindow.Run(GameOptions, Action)"/>, but on the driven clock.</summary>
    public int Run(GameOptions options, Action start)
    {
        TimerClock.Source = Clock;
        Rng.Seed(1);
        return GameWindow.Run(options, start, RunFrames);
    }

    void RunFrames()
    {
        CameraFrame.DrawsOnDemand = true;
        using var workers = new Workers();
        while (!World.QuitRequested)
        {
            frames++;
            Clock.Advance((int)(frames * 1000 / FramesASecond - Clock.GetTimestamp()));
            workers.WaitUntilIdle();
            World.Step(1f / FramesASecond);
        }
    }
}
