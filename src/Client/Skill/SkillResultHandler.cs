using kq.battlescene;
using kq.model;

namespace kq.skill;

/// <summary>
/// Shows the outcome of a hit as floating numbers: which number goes where, and in which row of the font table. The handler computes
/// nothing about the battle, and shows nothing for a unit that is missing. Main thread only.
/// </summary>
public class SkillResultHandler : ISkillResultHandler
{
    // result codes
    const int IMMUNE = 2;
    const int DAMAGE = 4;
    const int HEAL = 5;
    const int DRAIN = 6;
    const int BUFF_DAMAGE = 12;
    const int BUFF_HEAL = 13;
    const int RAGE_GAIN = 14;
    const int RAGE_LOSS = 15;

    /// <summary>The index into <c>BuffEffectConfig.fightId</c> of the font that a buff uses for damage.</summary>
    const int BUFF_DAMAGE_FONT = 2;

    public IBattleScene Scene { get; set; }

    /// <param name="param0">The amount. <see cref="Damage"/> names the other parameters.</param>
    public void OnSkillResult(
        uint attackerid,
        uint targetid,
        int skillid,
        int result,
        uint param0,
        uint param1,
        uint param2,
        uint param3,
        uint param4,
        uint param5,
        uint param6,
        uint param7,
        uint param8,
        uint param9
    )
    {
        var unit = Scene.superMainSkillRoles.GetValueOrDefault(targetid) ?? Scene.FindUnit(targetid);
        if (PlaceOf(unit) is not { } target)
            return;
        var attacker = PlaceOf(Scene.GetRoleById(attackerid));
        var hit = new Damage(param0, param1 != 0, param2 != 0, param3, param4, param5, param6 != 0, param7 != 0, param8 != 0);
        int healFont = hit.BySkill ? Font.SKILL_HEAL : Font.HEAL;
        switch (result)
        {
            case IMMUNE when Scene.GetRoleById(attackerid) is { } hero:
                Show(target with { Unit = hero }, param0, Font.IMMUNE);
                break;
            case DAMAGE when param0 != 0 && unit is SoldierUnit formation:
                Show(target, formation.CurChangeCnt, Font.SOLDIERS_LOST);
                break;
            case DAMAGE when param0 != 0:
                ShowDamage(hit, target, attacker);
                break;
            case HEAL or BUFF_HEAL:
                Show(target, param0, healFont);
                ShowHit(unit as Role, skillid);
                break;
            case DRAIN:
                Show(attacker, param0, healFont);
                break;
            case BUFF_DAMAGE:
                Show(target, param0, BuffDamageFont(hit, param9));
                break;
            case RAGE_GAIN:
                Show(target, param0, Font.RAGE_GAIN);
                break;
            case RAGE_LOSS:
                Show(target, param0, Font.RAGE_LOSS);
                break;
        }
    }

    /// <summary>Shows the numbers of a hit: the absorbed and the reflected part first, the main number last.</summary>
    void ShowDamage(Damage hit, Place target, Place? attacker)
    {
        if (hit.Immune)
        {
            Show(target, hit.Amount, Font.IMMUNE);
            return;
        }
        uint amount = hit.Amount;
        int font = MainFont(hit);
        if (hit.Absorbed >= amount)
            font = Font.ABSORBED;
        else if (hit.Absorbed != 0)
        {
            Show(target, hit.Absorbed, Font.ABSORBED);
            amount -= hit.Absorbed;
            font = Font.DAMAGE;
        }
        if (hit.Reflected != 0)
        {
            uint reflected = hit.Reflected;
            if (hit.ReflectedAbsorbed != 0 && hit.ReflectedAbsorbed < reflected)
            {
                Show(target, hit.ReflectedAbsorbed, Font.ABSORBED, anchorFont: font);
                reflected -= hit.ReflectedAbsorbed;
            }
            Show(attacker, reflected, Font.REFLECTED);
        }
        Show(target, amount, font);
    }

    static int MainFont(Damage hit) =>
        hit switch
        {
            { Extra: true } => Font.EXTRA_DAMAGE,
            { Critical: true, BySkill: true } => Font.SKILL_CRITICAL,
            { Critical: true } => Font.CRITICAL,
            { Blocked: true } => Font.BLOCKED,
            { BySkill: true } => Font.SKILL_DAMAGE,
            _ => Font.DAMAGE,
        };

    static int BuffDamageFont(Damage hit, uint buffEffectId)
    {
        if (hit.Immune)
            return Font.IMMUNE;
        if (hit.BySkill)
            return Font.SKILL_DAMAGE;
        var buff = buffEffectId == 0 ? null : ConfigAsset.Instance.GetById<BuffEffectConfig>((int)buffEffectId);
        return buff?.fightId(BUFF_DAMAGE_FONT) ?? Font.DAMAGE;
    }

    /// <param name="anchorFont">The font row whose type chooses the anchor; null uses <paramref name="font"/>.</param>
    void Show(Place? place, uint number, int font, int? anchorFont = null)
    {
        if (place is not var (unit, first, second))
            return;
        var anchor = FontRow(anchorFont ?? font)?.fontType == 1 ? first : second;
        Scene.popTextPlayer?.AddPopTextNew(unit.unitInfo.unitID, unit.unitInfo.sid, number.ToString(), anchor, FontRow(font));
    }

    static FightFloatingFontConfig? FontRow(int id) => ConfigAsset.Instance.GetById<FightFloatingFontConfig>(id);

    /// <summary>Plays the effect of being healed, and once more on the hero's substitute for the cinematic's camera.</summary>
    void ShowHit(Role? target, int skillid)
    {
        if (target == null || SkillRows.Effect(SkillRows.Show(skillid)?.treatHit) is not { } effect)
            return;
        uint id = target.unitInfo.unitID;
        BoneEffect.Create(effect, target, id, LayerConst.DEFAULT);
        if (Scene.superMainSkillRoles.TryGetValue(id, out var substitute))
            BoneEffect.Create(effect, substitute, id, LayerConst.fitskill);
    }

    static Place? PlaceOf(IUnitBase? unit) =>
        unit switch
        {
            Role { ctrl: { } ctrl } => new(unit, ctrl.popTextPosition, ctrl.popTextPosition2),
            SoldierUnit formation => new(unit, formation.popTextPosition, formation.popTextPosition),
            _ => null,
        };

    /// <summary>
    /// Where a unit's floating texts appear: <c>First</c> is the anchor for fonts of type 1, <c>Second</c> for all others.
    /// </summary>
    readonly record struct Place(IUnitBase Unit, Vector3 First, Vector3 Second);

    /// <summary>The parameters 0 to 8 of a result.</summary>
    readonly record struct Damage(
        uint Amount,
        bool Critical,
        bool Blocked,
        uint Absorbed,
        uint Reflected,
        uint ReflectedAbsorbed,
        bool Immune,
        bool BySkill,
        bool Extra
    );

    /// <summary>Rows of <see cref="FightFloatingFontConfig"/>.</summary>
    static class Font
    {
        public const int DAMAGE = 1;
        public const int HEAL = 2;
        public const int BLOCKED = 3;
        public const int CRITICAL = 4;
        public const int ABSORBED = 5;
        public const int IMMUNE = 15;
        public const int SOLDIERS_LOST = 26;
        public const int REFLECTED = 28;
        public const int SKILL_DAMAGE = 32;
        public const int SKILL_HEAL = 33;
        public const int EXTRA_DAMAGE = 34;
        public const int RAGE_LOSS = 35;
        public const int RAGE_GAIN = 36;
        public const int SKILL_CRITICAL = 37;
    }
}
