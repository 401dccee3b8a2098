/*
 * Records one hero of a side and passes what happens to the hero on to the skills. Init takes the
 * side from the unit id, creates the skills and looks up the name. During counting,
 * AddTriggerCount on the hero becomes a chance to fire for the buffs of all the hero's skills. The
 * + operator pairs skills by position, so repetitions must list them in the same order.
 */
namespace Fight1Cmd;

public partial class ExportData
{
    public class HeroData : IData, ICommon
    {
        public SideData? data;
        public uint unitId;
        public uint heroId;
        public string heroName = "";
        public uint side;
        public List<SkillData> skills = [];
        public TriggerCounts countDic = new();

        public void Init(uint unitId, uint heroId, IEnumerable<uint> rawSkillIds, IData? parent)
        {
            this.unitId = unitId;
            this.heroId = heroId;
            // The side is what remains above the low eight bits: unit 259 is on side 1, unit 515
            // on side 2.
            side = unitId >> 8;
            // The parent must be set before FindName, which picks the table by the side's type;
            // that type must be known by then.
            SetParentData(parent);
            // An id of 0 means no skill. The unit id is already stored, as SkillData.Init reads it
            // from this hero.
            foreach (uint raw in rawSkillIds.Where(id => id != 0))
            {
                SkillData skill = FightCmdStaticUtil.CreateSkillData(raw, this);
                skill.side = side;
                skills.Add(skill);
            }
            heroName = FindName() ?? "";
        }

        public void SetParentData(IData? parent) => data = parent as SideData;

        public uint AddTriggerCount(ETriggerPoint point)
        {
            uint count = ++countDic.Ensure(point).triggerCount;
            foreach (SkillData skill in skills)
                skill.AddTriggerCount(point);
            return count;
        }

        /// <summary>
        /// Stays on the hero; the skills are not told.
        /// </summary>
        public uint AddTotalCount(ETriggerPoint point) => ++countDic.Ensure(point).totalCount;

        public void Calculate() => skills.ForEach(skill => skill.Calculate());

        public TriggerCounts GetCountDic() => countDic;

        public HeroData Clone() =>
            new()
            {
                unitId = unitId,
                heroId = heroId,
                heroName = heroName,
                side = side,
                skills = skills.ConvertAll(skill => skill.Clone()),
                countDic = countDic.Clone(),
            };

        IData IData.Clone() => Clone();

        /// <summary>
        /// The unit id is not compared.
        /// </summary>
        public bool IsEqual(ICommon? other) => other is HeroData that && heroId == that.heroId && side == that.side;

        public static HeroData operator +(HeroData a, HeroData b)
        {
            if (!a.IsEqual(b))
                return new();
            HeroData sum = a.Clone();
            // Only the skills are added up; everything else in the sum comes from the first
            // operand.
            sum.skills = SumByPosition(a.skills, b.skills, (first, second) => first + second);
            return sum;
        }

        public string Print(int depth) =>
            WithBlocks(Lines(depth, ("unitId", unitId), ("heroId", heroId), ("side", side), ("name", heroName)), skills, depth + 1);

        /// <summary>
        /// A hero without a side is looked up in the hero table, as for a player.
        /// </summary>
        string? FindName() =>
            data is { sideType: not 0 }
                ? ConfigAsset.Instance.GetById<NPCDataConfig>((int)heroId)?.name
                : ConfigAsset.Instance.GetById<HeroConfig>((int)heroId)?.name;
    }
}
