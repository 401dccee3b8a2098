namespace kq.model;

/// <summary>A range of an effect's frames, at 30 a second, during which the game runs at another time scale.</summary>
[Authored]
public class TimeScaleData
{
    public int beginFrame;
    public int endFrame;
    public float scale;
}
