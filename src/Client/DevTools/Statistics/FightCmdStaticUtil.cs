using static Fight1Cmd.ExportData;

namespace Fight1Cmd;

/// <summary>Makes and finds the parts of a battle's statistics. What is not found is null, and is not counted.</summary>
public static class FightCmdStaticUtil
{
    public static ExportData CreateExportData() => new();

    public static SideData CreateSideData(uint side) => new() { side = side };

    public static HeroData? AddHero(ExportData data, uint unitId, uint heroId, IEnumerable<uint> rawSkillIds)
    {
        if (data.SideOf(unitId) is not { } side)
            return null;
        HeroData hero = CreateHeroData(unitId, heroId, rawSkillIds, side);
        side.heros.Add(hero);
        data.skills.AddRange(hero.skills);
        return hero;
    }

    public static HeroData CreateHeroData(uint unitId, uint heroId, IEnumerable<uint> rawSkillIds, IData? parent)
    {
        var hero = new HeroData();
        hero.Init(unitId, heroId, rawSkillIds, parent);
        return hero;
    }

    public static SkillData CreateSkillData(uint rawSkillId, IData? parent)
    {
        var skill = new SkillData();
        skill.Init(rawSkillId, parent);
        return skill;
    }

    public static BuffData CreateBuffData(uint buffId, int value, IData? parent)
    {
        var buff = new BuffData();
        buff.Init(buffId, value, parent);
        return buff;
    }

    public static SoliderData? AddSolider(ExportData data, uint unitId)
    {
        if (data.SideOf(unitId) is not { } side)
            return null;
        SoliderData soldiers = CreateSoliderData(unitId, side);
        side.soliders.Add(soldiers);
        return soldiers;
    }

    public static SoliderData CreateSoliderData(uint unitId, IData? parent) => new() { unitId = unitId, data = parent as SideData };

    public static HeroData? GetHero(ExportData data, uint unitId)
    {
        HeroData? hero = data.SideOf(unitId)?.heros.Find(hero => hero.unitId == unitId);
        if (hero == null)
            Error($"hero is null :{unitId}");
        return hero;
    }

    public static SkillData? GetSkill(HeroData hero, uint skillId)
    {
        SkillData? skill = hero.skills.Find(skill => skill.skillId == skillId);
        if (skill == null)
            Error($"skill is null :{skillId}\nhero:{hero.Print(1)}");
        return skill;
    }

    public static SkillData? GetSkill(ExportData data, uint skillId)
    {
        SkillData? skill = data.skills.Find(skill => skill.skillId == skillId);
        if (skill == null)
            Error($"skill is null :{skillId}");
        return skill;
    }

    /// <summary>Finds a buff by its id: a plain buff of the skill, or else a child of the last buff that has such a child.</summary>
    public static BuffData? GetBuff(SkillData skill, uint buffId)
    {
        BuffData? child = null;
        foreach (BuffData buff in skill.buffs)
        {
            if (!buff.isBuffArray && buff.buffIdOrArrayId == buffId)
                return buff;
            child = buff.buffs.Find(given => given.buffIdOrArrayId == buffId) ?? child;
        }
        if (child == null)
            Error($"buff is null :{buffId}\nskill:{skill.Print(1)}");
        return child;
    }

    public static string AddString(string title, object? value, int depth) => $"{new string('\t', depth)}{title}:{value}";

    public static void Log(string text) => Engine.Log.Info("[Log]" + text);

    /// <summary>
    /// Marks a failed lookup, and logs nothing: lookups fail for every blow of a formation. The calls are compiled only with
    /// STATISTICS_MISSES, for whoever wants a breakpoint here.
    /// </summary>
    [System.Diagnostics.Conditional("STATISTICS_MISSES")]
    public static void Error(string text) { }
}
