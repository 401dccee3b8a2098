/// <summary>Resets both timer services at the end of a run.</summary>
static class CommonState
{
    public static void Reset()
    {
        TimerManager.Reset();
        TimerManager2.Reset();
    }
}
