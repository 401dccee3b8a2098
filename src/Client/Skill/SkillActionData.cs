namespace kq.skill;

/// <summary>
/// One skill action, read from its script table. Each value is read when it is first asked for and kept until <see cref="Reset"/>. A
/// record without a table reads as 0.
/// </summary>
[LuaVisible("SkillActionData")]
public class SkillActionData
{
    LuaTableRef? tb;
    Values read;

    /// <summary>The acting unit.</summary>
    public uint unitid => read.unitid ??= Whole("unitid");

    /// <summary>The number that the scripts know the action by; hit moments are reported under it.</summary>
    public int skillActionid => read.skillActionid ??= (int)Whole("actionId");
    public uint skillid => read.skillid ??= Whole("skillid");
    public uint skilltype => read.skilltype ??= Whole("skilltype");

    /// <summary>One of <see cref="SkillActionCode"/>.</summary>
    public uint action => read.action ??= Whole("action");

    /// <summary>Counts the rounds of a skill that has several.</summary>
    public uint stage => read.stage ??= Whole("stage");

    /// <summary>The unit that a flight starts from.</summary>
    public uint flyid => read.flyid ??= Whole("flyid");

    /// <summary>The unit that is aimed at.</summary>
    public uint target => read.target ??= Whole("target");
    public uint ownBreakown => read.ownBreakown ??= Whole("ownBreakown");
    public uint breakSkillUnitId => read.breakSkillUnitId ??= Whole("breakSkillUnitId");

    /// <summary>The ground point that a flight aims at, cut to whole units.</summary>
    public int destPosX => read.destPosX ??= (int)Number("destPosX");
    public int destPosY => read.destPosY ??= (int)Number("destPosY");

    /// <summary>The duration of a flight, in seconds.</summary>
    public float flyTime => read.flyTime ??= (float)Number("flyTime");

    /// <summary>All units that are hit; null without a table.</summary>
    public List<uint>? realTargets => read.realTargets ??= tb?.ReadUInts("realTargets");
    public uint size => (uint)(realTargets?.Count ?? 0);

    /// <summary>
    /// Points the record at another table. The record takes a reference of its own; the caller still has to release the one passed.
    /// </summary>
    public void Reset(LuaTableRef? tb)
    {
        Held.Replace(ref this.tb, tb?.Copy());
        read = default;
    }

    /// <summary>Returns a new record of the same table, with no value cached yet.</summary>
    public SkillActionData clone()
    {
        var copy = new SkillActionData();
        copy.Reset(tb);
        return copy;
    }

    public void Dispose() => Held.Replace(ref tb, null);

    uint Whole(string key) => (uint)(tb?.ReadInt(key) ?? 0);

    double Number(string key) => tb?.ReadNumber(key) ?? 0;

    struct Values
    {
        public uint? unitid;
        public int? skillActionid;
        public uint? skillid;
        public uint? skilltype;
        public uint? action;
        public uint? stage;
        public uint? flyid;
        public uint? target;
        public uint? ownBreakown;
        public uint? breakSkillUnitId;
        public int? destPosX;
        public int? destPosY;
        public float? flyTime;
        public List<uint>? realTargets;
    }
}
