namespace kq;

/// <summary>Why heroes and effects have to stand. Each reason ends by itself, so the end of one never ends another.</summary>
[Flags]
enum Halt
{
    None = 0,

    /// <summary>The battle is paused. This alone holds up a falling hero, too.</summary>
    Pause = 1,

    /// <summary>Another hero's main skill plays.</summary>
    MainSkill = 2,
    SuperSkill = 4,

    /// <summary>The cinematic of a super skill plays: nobody walks or fights, but all are animated.</summary>
    Cinematic = 8,
    CaptainSkill = 16,

    /// <summary>One hero, or the effects, were told to stand. Whatever lets the battle go on takes them along.</summary>
    Order = 32,

    All = Pause | MainSkill | SuperSkill | Cinematic | CaptainSkill | Order,
}

static class Halts
{
    /// <summary>Adds or ends reasons.</summary>
    public static Halt With(this Halt halts, Halt reasons, bool on) => on ? halts | reasons : halts & ~(reasons | Halt.Order);
}
