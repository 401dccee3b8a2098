using kq.model;

namespace kq.service;

/// <summary>
/// Lets an effect slow the whole game down or speed it up. The schedule starts each time the object is shown and runs on the game's clock,
/// so a slow step lasts longer than its frames say. When steps overlap, the last one holds.
/// </summary>
public partial class TimeScaler : Component
{
    const float FRAMES_A_SECOND = 30;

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
        if (listTimeScaleData.Exists(step => step.HasBegun))
            Time.Scale = 1;
        listTimeScaleData.Clear();
    }

    protected override void OnUpdate()
    {
        for (int i = 0; i < listTimeScaleData.Count; i++)
        {
            var step = listTimeScaleData[i];
            if (Time.Now < step.beginTime)
                continue;
            step.realBeginTime ??= Time.UnscaledNow;
            Time.Scale = step.IsOver ? 1 : Math.Max(0, step.scale);
            if (step.IsOver)
                listTimeScaleData.RemoveAt(i--);
        }
    }

    sealed record TimeClientData(float beginTime, float endTime, float scale)
    {
        public float? realBeginTime;

        public bool HasBegun => realBeginTime != null;

        /// <summary>True when the step has ended. A step that stops the game's clock is measured in unscaled time.</summary>
        public bool IsOver => scale > 0 ? Time.Now >= endTime : Time.UnscaledNow - realBeginTime >= endTime - beginTime;
    }
}
