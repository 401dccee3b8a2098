/// <summary>Both timer services.</summary>
static class CommonState
{
    public static void Reset()
    {
        TimerManager.Reset();
        TimerManager2.Reset();
    }
}
