/*
 * Calls FightUtil.OnSkillResult from Lua and checks the floating numbers, font rows, anchors and
 * healing effects that follow. The tests go through Shown, which turns a short text of parameters
 * into a call and folds the recorded texts into one comparable line. Texts.Shown is shared and
 * Shown empties it first, so positions must be read before the next call.
 */
using Xunit;

namespace Client.Tests.Skill;

public sealed class ResultTests : SkillTest
{
    /// <summary>
    /// Each case has a result code, parameters as "number=value", and the floating texts in order. A text is T (at the target) or A (at the
    /// attacker), the number, and the font row.
    /// </summary>
    static readonly (int Result, string Parameters, string Texts)[] Cases =
    [
        (4, "0=0 1=1 3=5 4=5", ""),
        (4, "0=500", "T500/1"),
        (4, "0=4000000000", "T4000000000/1"),
        (4, "0=500 7=1", "T500/32"),
        (4, "0=500 2=1 7=1", "T500/3"),
        (4, "0=500 1=1 2=1", "T500/4"),
        (4, "0=500 1=1 7=1", "T500/37"),
        (4, "0=500 1=1 8=1", "T500/34"),
        (4, "0=500 1=1 3=200", "T200/5 T300/1"),
        (4, "0=500 3=500", "T500/5"),
        (4, "0=500 3=600", "T500/5"),
        (4, "0=500 4=80 5=30", "T30/5 A50/28 T500/1"),
        (4, "0=500 4=80 5=80", "A80/28 T500/1"),
        (4, "0=500 3=200 4=80 5=30", "T200/5 T30/5 A50/28 T300/1"),
        (4, "0=500 3=200 4=80 6=1", "T500/15"),
        (2, "0=9", "A9/15"),
        (5, "0=9", "T9/2"),
        (13, "0=9 7=1", "T9/33"),
        (6, "0=9", "A9/2"),
        (12, "0=9 6=1 7=1", "T9/15"),
        (12, "0=9 7=1 9=7", "T9/32"),
        (12, "0=9 9=7", "T9/41"),
        (12, "0=9 9=8", "T9/1"),
        (14, "0=9", "T9/36"),
        (15, "0=9", "T9/35"),
        (3, "0=9", ""),
        (7, "0=9", ""),
    ];

    [Fact]
    public void Each_result_shows_its_numbers_in_order_and_those_of_a_missing_attacker_are_left_out()
    {
        foreach (var (result, parameters, texts) in Cases)
        {
            // The inputs stand in both tuples so that a failure names its case, since one loop
            // runs them all.
            Assert.Equal((result, parameters, texts), (result, parameters, Shown(Own, Enemy, result, parameters)));
            // No unit has the number 0x1ff, so the A texts drop out and the rest keep their order:
            // "T30/5 A50/28 T500/1" becomes "T30/5 T500/1".
            Assert.Equal(string.Join(' ', texts.Split(' ').Where(text => !text.StartsWith('A'))), Shown(0x1ff, Enemy, result, parameters));
            // With a missing target nothing shows, not even the texts at an attacker who exists.
            Assert.Equal("", Shown(Own, 0x2ff, result, parameters));
        }
    }

    [Fact]
    public void The_type_of_the_font_chooses_the_anchor()
    {
        var target = Hero(Enemy).ctrl!;
        Shown(Own, Enemy, 4, "0=500 3=200 4=80 5=30");
        // The row alone does not settle the anchor: the texts 200 and 30 both use row 5 but stand
        // at different anchors of the target.
        Assert.Equal(
            [target.popTextPosition2, target.popTextPosition, Hero(Own).ctrl!.popTextPosition2, target.popTextPosition],
            Texts.Shown.Select(text => text.Position)
        );
        Shown(Own, Enemy, 2, "0=1");
        // Result 2 books its text under the attacker's unit, yet the anchor expected here is the
        // target's.
        Assert.Equal(target.popTextPosition2, Texts.Shown[0].Position);
    }

    [Fact]
    public void A_formation_shows_its_losses_and_only_a_hero_the_effect_of_healing()
    {
        AddFormation(0x203).CurChangeCnt = 7;
        // The 7 set in CurChangeCnt replaces both 200 and 300, which a hero would show for these
        // parameters.
        Assert.Equal("T7/26", Shown(Own, 0x203, 4, "0=500 3=200"));
        Shown(Own, 0x203, 5, "0=9");
        Assert.Empty(Live("spark"));
        Shown(Own, Enemy, 5, "0=9");
        Assert.Same(Hero(Enemy).GetBone("hit"), Assert.Single(Live("spark")).m_obj.Transform.Parent);
    }

    [Fact]
    public void Scripts_read_the_rows_of_a_formation_and_may_hand_on_signed_numbers()
    {
        Do("troop = unit(0x203, { isSoldier = 1, soliderNum = 20, soliders = {}, hero = { id = 9, level = 1 } })");
        Muster("troop");
        Assert.Equal("1&0,0:0,1|2&0,0:0,1 archer", Do("return troop.unit.cfg.style1, troop.unit.lvcfg.model"));
        // The call must get through with -5 among its numbers, and looking up -1 must give nil.
        Assert.Equal("nil", Do("FightUtil.OnSoldierUnitHpMpChange(0x203, 1, 50, -5, 3) return FightUtil.GetRole(-1)"));
    }

    /// <summary>
    /// A parameter needs a one-digit number and "=" right after it. "0=500 7=1" sets values 0 and
    /// 7, and the other eight stay "0".
    /// </summary>
    string Shown(uint attacker, uint target, int result, string parameters)
    {
        string[] values = [.. Enumerable.Repeat("0", 10)];
        foreach (string parameter in parameters.Split(' '))
            values[parameter[0] - '0'] = parameter[2..];
        Texts.Shown.Clear();
        Do($"FightUtil.OnSkillResult({attacker}, {target}, {Sweep}, {result}, {string.Join(',', values)})");
        return string.Join(' ', Texts.Shown.Select(text => $"{(text.Unit == target ? 'T' : 'A')}{text.Text}/{text.Row}"));
    }
}
