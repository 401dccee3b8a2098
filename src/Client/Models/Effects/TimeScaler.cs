using kq.model;

namespace kq.service;

/// <summary>
/// Lets an effect slow the whole game down or speed it up. The schedule starts each time the object is shown and runs on the game's clock,
/// so a slow step lasts longer than its frames say. When steps overlap, the last one holds. After the last step the game has the speed that
/// the rest of the client has set, be it before the steps or meanwhile.
/// </summary>
public partial class TimeScaler : Component
{
    const float FRAMES_A_SECOND = 30;

    /// <summary>The scalers of all effects that are in a step.</summary>
    static readonly HashSet<TimeScaler> inStep = [];

    [Authored]
    public List<TimeScaleData> arrayTimeScaleData = [];

    readonly List<TimeClientData> listTimeScaleData = [];

    protected override void OnEnabled()
    {
        foreach (var step in arrayTimeScaleData)
            listTimeScaleData.Add(
                new TimeClientData(Time.Now + step.beginFrame / FRAMES_A_SECOND, Time.Now + step.endFrame / FRAMES_A_SECOND, step.scale)
            );
    }

    protected override void OnDisabled()
    {
        listTimeScaleData.Clear();
        LeaveSteps();
    }

    protected override void OnUpdate()
    {
        if (listTimeScaleData.Count == 0)
            return;
        foreach (var step in listTimeScaleData)
            if (Time.Now >= step.beginTime)
                step.realBeginTime ??= Time.UnscaledNow;
        listTimeScaleData.RemoveAll(step => step.IsOver);
        if (listTimeScaleData.FindLast(step => step.HasBegun) is { } last)
        {
            inStep.Add(this);
            Time.SlowMotion = Math.Max(0, last.scale);
        }
        else
            LeaveSteps();
    }

    void LeaveSteps()
    {
        if (inStep.Remove(this) && inStep.Count == 0)
            Time.SlowMotion = null;
    }

    sealed record TimeClientData(float beginTime, float endTime, float scale)
    {
        public float? realBeginTime;

        public bool HasBegun => realBeginTime != null;

        /// <summary>True when the step has ended. A step that stops the game's clock is measured in unscaled time.</summary>
        public bool IsOver => HasBegun && (scale > 0 ? Time.Now >= endTime : Time.UnscaledNow - realBeginTime >= endTime - beginTime);
    }
}
