/// <summary>One frame of a sprite animation.</summary>
[LuaVisible, Authored]
public class F2SpriteInfo
{
    public Sprite? sprite;
    public bool flipX;
    public bool flipY;
}

/// <summary>A clip of a sprite animation: a run of its list of frames.</summary>
[LuaVisible, Authored]
public class F2AniInfo
{
    [LuaHidden]
    public const int NoEvent = -1;

    /// <summary>The index of the first frame in the list.</summary>
    public int start;

    /// <summary>From the first frame to the last: one less than their number.</summary>
    public int length;

    /// <summary>Frames a second.</summary>
    public int frame = 16;

    /// <summary>The index, in the whole list, of the frame that fires the event.</summary>
    public int eventFrame = NoEvent;
    public string eventName = "";

    internal F2AniInfo Copy() => (F2AniInfo)MemberwiseClone();
}

/// <summary>The clips of a sprite animation, as an asset that many objects share.</summary>
[LuaVisible, Authored]
public class F2AniInfoScriptable : EngineObject
{
    public List<string> aniNameList = [];

    /// <summary>One for each name.</summary>
    public List<F2AniInfo> aniInfoList = [];
    public List<F2SpriteInfo> realSprList = [];
}

/// <summary>
/// The named parts of a sprite unit, in three parallel lists. A record inside the unit's template, so that each copy of the unit
/// finds its own parts.
/// </summary>
[LuaVisible, Authored]
public class F2BuildingScriptable
{
    public List<string> nameList = [];
    public List<Transform?> transList = [];
    public List<SpriteRenderer?> sprList = [];
}

/// <summary>The sorting order of a part of a sprite unit.</summary>
[LuaVisible]
public class OrderConfig
{
    /// <summary>The value is the order itself; else it is added to the unit's.</summary>
    public bool stable;
    public int value;
}
