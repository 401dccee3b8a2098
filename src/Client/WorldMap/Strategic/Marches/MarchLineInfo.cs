namespace SLG;

/// <summary>One march, as scripts describe it. Times are the server's, in milliseconds.</summary>
[LuaVisible]
public class MarchLineInfo
{
    const float PixelsPerUnit = 100;

    public uint lineId;

    /// <summary>The marker that travels along the line.</summary>
    public GameObject? marchObj;

    /// <summary>
    /// Called with <see cref="lineId"/> when the marker arrives. The function belongs to the scripts that hold the record, since they may add
    /// the record again; whoever reads it gets a handle of his own.
    /// </summary>
    public LuaFunctionRef? callback
    {
        get => LuaHost.Current?.Attached(this) as LuaFunctionRef;
        set
        {
            LuaHost.Current?.Attach(this, value);
            value?.Dispose();
        }
    }
    public int fromX;
    public int fromY;
    public int toX;
    public int toY;
    public long startTime;
    public long endTime;
    public long serverTime;

    /// <summary>The arrival time before the march was sped up; 0 when it never was.</summary>
    public long preEndTime;
    public Texture? texture2d;

    /// <summary>
    /// The period of the footprints in map units; <see cref="footLen1"/> and <see cref="footLen2"/> are where its two steps end.
    /// </summary>
    float footAllLen;
    float footLen1;
    float footLen2;
    SpriteRenderer? footMarkSr;

    internal Transform? footMarkTr { get; private set; }

    /// <summary>
    /// Sets the trail of footprints: an object whose first child is a tiled sprite with its pivot at the foot. The lengths are in pixels.
    /// </summary>
    public void SetFootMarkObj(GameObject footMarkObj, float period, float firstStep, float secondStep)
    {
        footMarkSr = footMarkObj.Transform.GetChild(0).GameObject.GetComponent<SpriteRenderer>();
        footMarkTr = footMarkObj.Transform;
        footAllLen = period / PixelsPerUnit;
        footLen1 = firstStep / PixelsPerUnit;
        footLen2 = secondStep / PixelsPerUnit;
    }

    internal void DrawTrail(Vector3 start, float walked)
    {
        if (footMarkTr == null)
            return;
        footMarkTr.LocalPosition = start;
        footMarkSr?.Size = footMarkSr.Size with { Y = TrailLength(walked) };
    }

    /// <summary>Returns the length of the trail, which grows by whole footprints.</summary>
    float TrailLength(float walked)
    {
        if (footAllLen <= 0)
            return 0;
        float periods = footAllLen * MathF.Truncate(walked / footAllLen);
        float rest = walked - periods;
        if (rest <= footLen1)
            return periods;
        return periods + (footLen2 != 0 && rest > footLen2 ? footLen2 : footLen1);
    }
}
