using System.Text;

namespace Fight1Cmd;

/// <summary>
/// The statistics of one hero battle, for balance tests: the heroes of both sides, their skills, the buffs that these can give, and how
/// often each buff could have fired and did.
/// </summary>
public partial class ExportData : ICommon
{
    public const uint Left = 1;
    public const uint Right = 2;

    public SideData leftSide = FightCmdStaticUtil.CreateSideData(Left);
    public SideData rightSide = FightCmdStaticUtil.CreateSideData(Right);

    /// <summary>The skills of all heroes, shared with their records. Empty in a copy.</summary>
    public List<SkillData> skills = [];

    /// <summary>Returns the side that a unit's id encodes; null when it is neither left nor right.</summary>
    public SideData? SideOf(uint unitId) =>
        (unitId >> 8) switch
        {
            Left => leftSide,
            Right => rightSide,
            _ => null,
        };

    public void ProcessHeroData() => skills = [.. leftSide.heros.Concat(rightSide.heros).SelectMany(hero => hero.skills)];

    public void ProcessSoliderData() { }

    public void Calculate()
    {
        leftSide.Calculate();
        rightSide.Calculate();
    }

    public ExportData Clone() => new() { leftSide = leftSide.Clone(), rightSide = rightSide.Clone() };

    public bool IsEqual(ICommon? other) => other is ExportData that && leftSide.IsEqual(that.leftSide) && rightSide.IsEqual(that.rightSide);

    /// <summary>
    /// Adds a repetition of the same battle. Changes and returns the first operand; different battles give an empty record.
    /// </summary>
    public static ExportData operator +(ExportData a, ExportData b)
    {
        if (!a.IsEqual(b))
            return FightCmdStaticUtil.CreateExportData();
        a.leftSide += b.leftSide;
        a.rightSide += b.rightSide;
        return a;
    }

    public string Print(int depth) => ToString();

    public override string ToString() =>
        Lines(0, ("ExportData", null), ("left", leftSide.Print(1)), ("right", rightSide.Print(1))).ToString();

    /// <summary>Adds up two lists, pairing their parts by position. A part that the second list lacks is copied from the first.</summary>
    static List<T> SumByPosition<T>(List<T> first, List<T> second, Func<T, T, T> add)
        where T : IData => [.. first.Select((part, i) => i < second.Count ? add(part, second[i]) : (T)part.Clone())];

    static StringBuilder Lines(int depth, params ReadOnlySpan<(string Title, object? Value)> fields)
    {
        var text = new StringBuilder();
        foreach (var (title, value) in fields)
            text.AppendLine(FightCmdStaticUtil.AddString(title, value, depth));
        return text;
    }

    static string WithBlocks(StringBuilder text, IEnumerable<ICommon> parts, int depth)
    {
        foreach (ICommon part in parts)
            text.AppendLine(part.Print(depth));
        return text.ToString();
    }

    public class TriggerCount
    {
        public ETriggerPoint point;

        /// <summary>The trigger type of the mechanism that made the counter; None for a counter that was made while counting.</summary>
        public ETriggerType type;
        public uint totalCount;
        public uint triggerCount;

        /// <summary>How often the trigger fired when it could have, from 0 to 1; set by <see cref="CalculateValue"/>.</summary>
        public float probability;

        /// <summary>Returns the probability in percent.</summary>
        public float CalculateValue()
        {
            if (totalCount == 0)
                return 0;
            probability = (float)triggerCount / totalCount;
            return probability * 100;
        }

        internal void Add(TriggerCount other)
        {
            totalCount += other.totalCount;
            triggerCount += other.triggerCount;
        }
    }
}
