namespace kq.skill;

/// <summary>
/// The beat of a main skill of six strikes, which shows nothing. Nothing here uses it; the class is kept for developers who try out
/// timings.
/// </summary>
public class XiaoHeiMainSkill
{
    const int STRIKES = 6;
    const int BEAT_MILLISECONDS = 200;
    const int ARGUMENTS = 8;

    public SkillEffectBehave? effectBehave { get; private set; }

    /// <summary>The first eight items of the list passed to <see cref="setData"/>, as of the last strike.</summary>
    public object?[] arguments { get; private set; } = [];
    public int strikes { get; private set; }

    public void setData(object?[] list, SkillEffectBehave behave)
    {
        effectBehave = behave;
        strikes = 0;
        TimerManager2.AddTimer(0, BEAT_MILLISECONDS, Strike, list);
    }

    void Strike(object?[] list)
    {
        arguments = [.. list.Take(ARGUMENTS)];
        if (++strikes >= STRIKES)
            TimerManager2.DelTimer<object?[]>(Strike);
    }
}
