/*
 * Models a buff as a tree: the buff, the buffs it gives, and a counter for each trigger point of
 * interest. Init reads the buff's table row, and ReadMechanism turns its mechanisms into counters
 * and, through AddChildren, into child buffs. While a battle is counted, AddTotalCount records a
 * chance to fire and AddTriggerCount records a firing, which in turn is a chance for the children.
 * Counters are made while the tree is built; counting at a point without one changes nothing on
 * that buff. Repetitions are then added up with the + operator.
 */
namespace Fight1Cmd;

public partial class ExportData
{
    public class BuffData : IData, ICommon
    {
        // the five numbers of a mechanism that gives buffs: mechanism id, (unused), kind, id of the buff or group, index of the chance
        const int NumbersToGiveBuffs = 5;
        const int OneBuff = 1;
        const int Group = 2;

        /// <summary>The parent: the skill or the buff that gives this buff.</summary>
        public IData? data;
        /// <summary>
        /// Init looks up the buff's own row by this id. The members of a group become separate
        /// children, each with its own id.
        /// </summary>
        public uint buffIdOrArrayId;
        /// <summary>
        /// Set on the buff that gives a group, not on the members, and only if the group has
        /// members.
        /// </summary>
        public bool isBuffArray;
        /// <summary>
        /// Taken from the parent, so a whole tree has the level of its skill. It helps to select
        /// the chances of the children.
        /// </summary>
        public uint level;

        /// <summary>The buff's own chance, in percent.</summary>
        public float value;
        /// <summary>
        /// Holds each type once and never None.
        /// </summary>
        public List<ETriggerType> triggerTypes = [];
        public List<BuffData> buffs = [];

        /// <summary>The counters for the trigger points of the buff's mechanisms. Other trigger points are not counted.</summary>
        public TriggerCounts buffCountDic = new();

        /// <param name="value">The buff's chance, in hundredths of a percent.</param>
        public void Init(uint buffId, int value, IData? parent)
        {
            // The parent must be set before the mechanisms are read: AddChildren needs the level
            // it passes on, and GivesItself climbs the parent links. A value of 2500 becomes 25
            // percent.
            buffIdOrArrayId = buffId;
            this.value = value / 100f;
            SetParentData(parent);
            // A buff without a row keeps its id, chance and parent but reads no mechanisms. Its
            // giver can still add a counter through AddMec.
            if (ConfigAsset.Instance.GetById<BuffConfig>((int)buffId) is not { } row)
                return;
            for (int slot = 1; slot <= Mechanisms.Slots; slot++)
                if (row.mec(slot) is { Length: > 0 } numbers)
                    ReadMechanism(numbers, slot);
        }

        public void SetParentData(IData? parent)
        {
            data = parent;
            // Any other parent, null included, leaves the level as it was.
            level = parent switch
            {
                BuffData buff => buff.level,
                SkillData skill => skill.level,
                _ => level,
            };
        }

        /// <summary>Counts that the buff has fired, which is also a chance to fire for the buffs that it gives.</summary>
        public uint AddTriggerCount(ETriggerPoint point)
        {
            if (point == ETriggerPoint.None)
                return 0;
            // The children get their chance even if this buff has no counter for the point. A
            // child records it only if it has such a counter, normally the one that AddChildren
            // made from the giving mechanism.
            foreach (BuffData child in buffs)
                child.AddTotalCount(point);
            return buffCountDic.TryGetValue(point, out var counter) ? ++counter.triggerCount : 0;
        }

        /// <summary>
        /// A missing counter is not created here, unlike in skills and heroes, so the set of points
        /// stays as the configuration made it.
        /// </summary>
        public uint AddTotalCount(ETriggerPoint point) => buffCountDic.TryGetValue(point, out var counter) ? ++counter.totalCount : 0;

        /// <summary>
        /// The result is a new list, so a caller can go through it while it counts.
        /// </summary>
        public List<ETriggerPoint> GetTriggerPoint(ETriggerType type) =>
            [.. buffCountDic.Values.Where(counter => counter.type == type).Select(counter => counter.point)];

        public void Calculate()
        {
            // The returned percentages are dropped; what stays is the probability stored in each
            // counter.
            buffs.ForEach(child => child.Calculate());
            foreach (TriggerCount counter in buffCountDic.Values)
                counter.CalculateValue();
        }

        public TriggerCounts GetCountDic() => buffCountDic;

        public bool AddMec(uint mec)
        {
            // A mechanism that is no trigger buff makes no counter, and the result is true all the
            // same.
            if (FightCmdType.IsTriggerBuff(mec))
                buffCountDic.Ensure(FightCmdType.GetBuffTriggerPoint(mec), FightCmdType.GetTriggerType(mec));
            return true;
        }

        /// <summary>
        /// Copies the children and counters in depth but not the parent link, which stays null
        /// throughout the copied tree.
        /// </summary>
        public BuffData Clone() =>
            new()
            {
                buffIdOrArrayId = buffIdOrArrayId,
                isBuffArray = isBuffArray,
                level = level,
                value = value,
                triggerTypes = [.. triggerTypes],
                buffs = buffs.ConvertAll(child => child.Clone()),
                buffCountDic = buffCountDic.Clone(),
            };

        IData IData.Clone() => Clone();

        /// <summary>
        /// Equal counts plus every key found in the other mean the same set of trigger points.
        /// Level, chance, children and the counted numbers are not compared.
        /// </summary>
        public bool IsEqual(ICommon? other) =>
            other is BuffData that
            && buffIdOrArrayId == that.buffIdOrArrayId
            && isBuffArray == that.isBuffArray
            && buffCountDic.Count == that.buffCountDic.Count
            && buffCountDic.Keys.All(that.buffCountDic.ContainsKey);

        /// <summary>Adds up the buff's own counters; the children are copied from the first operand.</summary>
        public static BuffData operator +(BuffData a, BuffData b)
        {
            if (!a.IsEqual(b))
            {
                FightCmdStaticUtil.Error($"Buff不相等无法相加\n{a.Print(0)}\n{b.Print(0)}");
                return new();
            }
            BuffData sum = a.Clone();
            // The lookup by point relies on IsEqual having found the same points on both sides. 3
            // of 10 and 2 of 10 add up to 5 of 20; the probability is not renewed until
            // CalculateValue runs.
            foreach (TriggerCount counter in b.buffCountDic.Values)
                sum.buffCountDic[counter.point].Add(counter);
            return sum;
        }

        public string Print(int depth)
        {
            var text = Lines(
                depth,
                ("buffIdOrArrayId", buffIdOrArrayId),
                ("isBuffArray", isBuffArray),
                ("level", level),
                ("probability", $"{value}%")
            );
            foreach (TriggerCount c in buffCountDic.Values)
                text.Append(Lines(depth + 1, ("point", c.point), ("type", c.type), ("total", c.totalCount), ("trigger", c.triggerCount)));
            // Children go one step deeper than the counters when there are any, so that the two
            // can be told apart.
            return WithBlocks(text, buffs, depth + (buffCountDic.Count > 0 ? 2 : 1));
        }

        void ReadMechanism(int[] numbers, int slot)
        {
            uint mec = (uint)numbers[0];
            ETriggerType type = FightCmdType.GetTriggerType(mec);
            if (type == ETriggerType.Buff)
            {
                // A mechanism with too few numbers is skipped whole, leaving no child, counter or
                // trigger type.
                if (!Mechanisms.IsWhole(nameof(BuffConfig), buffIdOrArrayId, slot, numbers.Length, NumbersToGiveBuffs))
                    return;
                // If A gives B and B gives A, the inner A is still created as a child of B, but
                // finds the outer A above it and adds no children. Without this check, building
                // the tree would not end.
                if (!GivesItself())
                    AddChildren(mec, kind: numbers[2], id: (uint)numbers[3], chanceIndex: numbers[4]);
            }
            // Mechanisms that neither damage nor heal, including those that give buffs, are
            // counted at the release of the skill.
            if (type is ETriggerType.Damage or ETriggerType.Heat)
                AddMec(mec);
            else
                buffCountDic.Ensure(ETriggerPoint.SkillRelease);
            if (type != ETriggerType.None && !triggerTypes.Contains(type))
                triggerTypes.Add(type);
        }

        /// <summary>
        /// Returns whether this buff is among its own givers. Buffs may give each other in a circle; the record follows a circle once.
        /// </summary>
        bool GivesItself()
        {
            // The climb stops at the skill, because the cast of a parent that is no buff gives
            // null.
            for (var giver = data as BuffData; giver != null; giver = giver.data as BuffData)
                if (giver.buffIdOrArrayId == buffIdOrArrayId)
                    return true;
            return false;
        }

        void AddChildren(uint mec, int kind, uint id, int chanceIndex)
        {
            // A group of three rows gives three children; an unknown kind gives none.
            List<uint> childIds = kind switch
            {
                OneBuff => [id],
                Group => ConfigAsset.Instance.getByField<BuffZuConfig>("id", (int)id).ConvertAll(row => (uint)row.itemid),
                _ => [],
            };
            // Or-assignment keeps the flag that an earlier slot has set.
            isBuffArray |= kind == Group && childIds.Count > 0;
            // The chance is looked up once, by the id of the buff or of the group, so all members
            // of a group share it.
            int chance = Mechanisms.Chance(id, chanceIndex, level);
            foreach (uint childId in childIds)
            {
                BuffData child = FightCmdStaticUtil.CreateBuffData(childId, chance, this);
                // The child also gets a counter for the point at which the giving mechanism fires.
                // That is where this buff's AddTriggerCount records the child's chances.
                child.AddMec(mec);
                buffs.Add(child);
            }
        }
    }
}
