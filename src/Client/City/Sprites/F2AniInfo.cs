/// <summary>A clip of a sprite animation: a run of its list of frames.</summary>
[LuaVisible, Authored]
public class F2AniInfo
{
    [LuaHidden]
    public const int NoEvent = -1;

    /// <summary>The index of the first frame in the list.</summary>
    public int start;

    /// <summary>The steps from the first frame to the last: one less than the number of frames.</summary>
    public int length;

    /// <summary>Frames per second.</summary>
    public int frame = 16;

    /// <summary>The index, in the whole list, of the frame that fires the event.</summary>
    public int eventFrame = NoEvent;
    public string eventName = "";

    internal F2AniInfo Copy() => (F2AniInfo)MemberwiseClone();
}
