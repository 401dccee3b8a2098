/// <summary>Says when a flip-book animation shows its next frame: at most one for each frame that is drawn.</summary>
public struct FrameClock
{
    float gathered;

    public bool Tick(int framesPerSecond)
    {
        if (framesPerSecond <= 0)
            return false;
        gathered += Time.Delta;
        float period = 1f / framesPerSecond;
        if (gathered <= period)
            return false;
        gathered -= period;
        return true;
    }
}
