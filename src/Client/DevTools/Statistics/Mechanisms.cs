using Common;

namespace Fight1Cmd;

/// <summary>Reads the columns mec1 to mec5 of skills and buffs: lists of numbers, of which the first says what the others mean.</summary>
static class Mechanisms
{
    public const int Slots = 5;
    const int ConstantValue = 2;

    /// <summary>
    /// Returns the trigger point at which a skill's mechanism gives its buff, and the position of the chance's index among the mechanism's
    /// numbers; null for a mechanism that gives no buff.
    /// </summary>
    public static (ETriggerPoint Point, int ValueAt)? OfSkill(uint mec) =>
        mec switch
        {
            4 => (ETriggerPoint.SkillRelease, 7),
            8 => (ETriggerPoint.SkillRelease, 3),
            5 => (ETriggerPoint.Passive, 2),
            _ => null,
        };

    /// <summary>
    /// Returns a chance from the table of skill values, in hundredths of a percent; 0 for a chance that depends on the hero.
    /// </summary>
    public static int Chance(uint id, int index, uint level)
    {
        var row = ConfigAsset.Instance.getByField<SkillValueConfig>("id", (int)id).Find(row => row.idx == index && row.level == level);
        return row is { tp: ConstantValue } ? row.constval : 0;
    }

    public static bool IsWhole(string table, uint row, int slot, int numbers, int needed)
    {
        if (numbers < needed)
            LoggerHelper.Error($"{table} {row}: mec{slot} has {numbers} numbers instead of {needed}");
        return numbers >= needed;
    }
}
