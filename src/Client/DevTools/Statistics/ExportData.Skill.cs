/*
 * Records one skill of a hero and the buffs that it gives directly. Init splits the raw id, reads
 * the table row and lets AddBuffOf turn each usable mechanism into a buff and a trigger point.
 * Counting then comes from two directions: AddTriggerCount gives the buffs a chance to fire, and
 * OnTrigger records that they fired. The ratio of the two is the measured probability that can be
 * compared with the configured chance.
 */
namespace Fight1Cmd;

public partial class ExportData
{
    public class SkillData : IData, ICommon
    {
        const int TargetByMechanism = 4;

        public HeroData? data;
        public uint skillId;
        public string skillName = "";
        /// <summary>
        /// Set by HeroData.Init after the skill is created, not by Init here.
        /// </summary>
        public uint side;

        /// <summary>The owner's unit id; 0 in a copy.</summary>
        public uint uintId;
        public uint level;
        public uint target;
        public List<BuffData> buffs = [];
        public TriggerCounts countDic = new();

        /// <summary>The points at which the skill's own buffs fire.</summary>
        public List<ETriggerPoint> mecs = [];
        public ETriggerType triggerType;

        /// <param name="rawSkillId">The skill's id in its table times 1000, plus the level.</param>
        public void Init(uint rawSkillId, IData? parent)
        {
            // For example, 1234005 is skill 1234 at level 5.
            skillId = rawSkillId / 1000;
            level = rawSkillId % 1000;
            SetParentData(parent);
            uintId = data?.unitId ?? 0;
            // A skill without a row keeps its id and level but has no name and no buffs, so it
            // counts nothing for the report.
            if (ConfigAsset.Instance.GetById<SkillConfig>((int)skillId) is not { } row)
                return;
            skillName = row.name ?? "";
            target = row.target switch
            {
                1 or 3 => 1,
                2 => 2,
                _ => 0,
            };
            for (int slot = 1; slot <= Mechanisms.Slots; slot++)
            {
                if (row.mec(slot) is not { Length: > 0 } numbers)
                    continue;
                // Each filled slot overwrites the target, so the last one decides.
                if (row.target == TargetByMechanism)
                    target = (uint)numbers[0];
                AddBuffOf(numbers, slot);
            }
        }

        public void SetParentData(IData? parent) => data = parent as HeroData;

        /// <summary>
        /// Counts a trigger point, which is a chance to fire for all buffs of the skill. Healing buffs fire whenever their hero is healed.
        /// </summary>
        public uint AddTriggerCount(ETriggerPoint point)
        {
            if (point == ETriggerPoint.None)
                return 0;
            // A buff ignores points for which it has no counter.
            foreach (BuffData buff in buffs)
                buff.AddTotalCount(point);
            // The firing is recorded at the point of the healing counter, which need not be Heat
            // itself. A healing buff with its counter at Heat gets one chance and one firing from
            // a single heal.
            if (point == ETriggerPoint.Heat)
                foreach (BuffData buff in buffs)
                    buff.GetTriggerPoint(ETriggerType.Heat).ForEach(healing => buff.AddTriggerCount(healing));
            return ++countDic.Ensure(point).triggerCount;
        }

        public uint AddTotalCount(ETriggerPoint point) => point == ETriggerPoint.None ? 0 : ++countDic.Ensure(point).totalCount;

        /// <summary>Counts that the skill itself has given a buff.</summary>
        public void OnTrigger()
        {
            // Each buff is told of each point: two points and three buffs make six calls. A buff
            // without a counter for a point still passes the chance on to its children.
            foreach (ETriggerPoint point in mecs)
            foreach (BuffData buff in buffs)
                buff.AddTriggerCount(point);
        }

        public void Calculate() => buffs.ForEach(buff => buff.Calculate());

        public TriggerCounts GetCountDic() => countDic;

        public bool AddMec(uint mec)
        {
            if (Mechanisms.OfSkill(mec) is not { } known)
                return false;
            // Two mechanisms with the same point must leave one entry, or OnTrigger would count
            // each firing twice.
            if (!mecs.Contains(known.Point))
                mecs.Add(known.Point);
            return true;
        }

        /// <summary>
        /// The hero link and the owner's unit id are left out, so the copy has null and 0 there.
        /// </summary>
        public SkillData Clone() =>
            new()
            {
                skillId = skillId,
                skillName = skillName,
                side = side,
                target = target,
                triggerType = triggerType,
                level = level,
                mecs = [.. mecs],
                buffs = buffs.ConvertAll(buff => buff.Clone()),
                countDic = countDic.Clone(),
            };

        IData IData.Clone() => Clone();

        /// <summary>
        /// As a copy has 0 for the owner's unit id, a copy does not equal a record that still has
        /// its owner. Battles are therefore cloned before they are added up.
        /// </summary>
        public bool IsEqual(ICommon? other) =>
            other is SkillData that && skillId == that.skillId && side == that.side && uintId == that.uintId;

        public static SkillData operator +(SkillData a, SkillData b)
        {
            if (!a.IsEqual(b))
                return new();
            SkillData sum = a.Clone();
            // Just the buffs are added up; the skill's own counters are those of the first
            // operand.
            sum.buffs = SumByPosition(a.buffs, b.buffs, (first, second) => first + second);
            return sum;
        }

        public string Print(int depth) =>
            WithBlocks(Lines(depth, ("skillId", skillId), ("name", skillName), ("side", side), ("target", target)), buffs, depth + 1);

        void AddBuffOf(float[] numbers, int slot)
        {
            uint mec = (uint)numbers[0];
            if (Mechanisms.OfSkill(mec) is not { } known)
                return;
            // The chance index is the last number needed: if it stands at index 3, the mechanism
            // must have four numbers.
            if (!Mechanisms.IsWhole(nameof(SkillConfig), skillId, slot, numbers.Length, known.ValueAt + 1))
                return;
            int chance = Mechanisms.Chance(skillId, (int)numbers[known.ValueAt], level);
            buffs.Add(FightCmdStaticUtil.CreateBuffData((uint)numbers[1], chance, this));
            // Comes after the checks, so a skipped mechanism leaves no point for OnTrigger.
            AddMec(mec);
        }
    }
}
