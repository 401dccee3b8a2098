/*
 * Groups the heroes and soldier formations of one side, and hands calculation, copying and
 * printing down to the heroes. The side's type has to be set before its heroes are initialised,
 * because they choose their name table by it. When two sides are added, heroes are paired by their
 * position in the list.
 */
namespace Fight1Cmd;

public partial class ExportData
{
    public class SideData : IData, ICommon
    {
        public IData? data;
        public uint side;

        /// <summary>
        /// The kind of the side: 0 is a player, whose heroes are in the hero table; all others have theirs in the NPC table.
        /// </summary>
        public uint sideType;
        public List<HeroData> heros = [];
        public List<SoliderData> soliders = [];

        public void SetParentData(IData? parent) => data = parent;

        public void Calculate() => heros.ForEach(hero => hero.Calculate());

        /// <summary>
        /// The copied heroes get no link back to the new side; their parent stays null.
        /// </summary>
        public SideData Clone() =>
            new()
            {
                side = side,
                sideType = sideType,
                heros = heros.ConvertAll(hero => hero.Clone()),
                soliders = soliders.ConvertAll(soldiers => soldiers.Clone()),
            };

        IData IData.Clone() => Clone();

        /// <summary>
        /// Heroes are not compared here; HeroData checks each pair when it is added.
        /// </summary>
        public bool IsEqual(ICommon? other) => other is SideData that && side == that.side && sideType == that.sideType;

        public static SideData operator +(SideData a, SideData b)
        {
            // ExportData compares both sides before it adds them, so its sums do not take this
            // branch.
            if (!a.IsEqual(b))
                return new();
            SideData sum = a.Clone();
            sum.heros = SumByPosition(a.heros, b.heros, (first, second) => first + second);
            return sum;
        }

        public string Print(int depth) => WithBlocks(Lines(depth, ("side", side)), heros, depth + 1);
    }

    /// <summary>A formation of soldiers. Formations take part in no count.</summary>
    public class SoliderData : IData, ICommon
    {
        public SideData? data;
        public uint unitId;

        public void SetParentData(IData? parent) => data = parent as SideData;

        /// <summary>
        /// The copy does not carry the unit id.
        /// </summary>
        public SoliderData Clone() => new();

        IData IData.Clone() => Clone();

        public bool IsEqual(ICommon? other) => false;

        public static SoliderData operator +(SoliderData a, SoliderData b) => new();

        public string Print(int depth) => "";
    }
}
