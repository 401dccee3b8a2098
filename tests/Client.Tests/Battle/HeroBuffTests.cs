/*
 * Checks what buffs do to a hero's looks, icons, animation and head widgets, and that this
 * survives death, a change of model, hiding and pauses. Most tests muster the hero 0x101, send
 * buffs through Add and Delete, and read the outcome from the body (Wears, BodyShader) and the
 * icon row (IconCounts). Add and Delete let loads and a short time pass. Tests about a load still
 * under way call Do directly, because there the order of calls within one script is the point.
 */
using Engine;
using kq.config;
using Xunit;

namespace Client.Tests.Battle;

public sealed class HeroBuffTests : HeroActionTest
{
    [Fact]
    public void Icons_count_stacks_and_the_first_delete_ends_the_effects()
    {
        ExpectError("BuffConfig has no row 99");
        Muster();
        Do("buff(0x101, 1, 99)");
        Assert.Single(ErrorTexts, text => text.Contains("no row"));

        Add(Strong);
        // A single stack shows an empty label; numbers start at 2.
        Assert.Equal([""], IconCounts());
        Add(Strong);
        Assert.Equal(["2"], IconCounts());
        // The second stack adds to the count but starts no second effect.
        Assert.Equal(1, effects.Count);
        Assert.Equal([(1, Ctrl(Own).popTextPosition)], Texts.Shown.Select(text => (text.Row, text.Position)));

        // Sets the count to 3 outright, where Add raises it by one. It also brings the text of
        // effect row 2, whose trigger is 1, which adding did not.
        Do($"buff(0x101, 2, {Strong}, 3)");
        Assert.Equal(["3"], IconCounts());
        Assert.Equal([1, 1, 2], Texts.Shown.Select(text => text.Row));

        // The count only falls from 3 to 2, yet the effect ends here. The row of icons stays until
        // the last stack is gone.
        Delete(Strong);
        Assert.Equal(["2"], IconCounts());
        Assert.Equal(0, effects.Count);
        Delete(Strong);
        Delete(Strong);
        Assert.False(Ctrl(Own).headBuffIconTransform!.GameObject.ActiveSelf);
    }

    [Fact]
    public void A_freeze_waits_for_the_end_of_the_skill_and_lasts_until_the_last_one_goes()
    {
        Muster();
        var animator = Ctrl(Own).GetComponent<Animator>()!;
        Add(Ice);
        Add(MoreIce);
        // Both freezes are on, but the animation keeps running until OnTriggerAnim marks the end
        // of the skill.
        Assert.Equal(1, animator.Speed);
        Hero(Own).OnTriggerAnim();
        Delete(Ice);
        // Resuming from a pause and taking a hit could both set the animation going again; neither
        // may while MoreIce is left.
        Do("FightUtil.OnBattlePause(true) FightUtil.OnBattlePause(false) FightUtil.OnUnitBeAttack(0x201, 0x101, 1, 0)");
        Assert.Equal((0, false), (animator.Speed, Wears("kq_bingkuai_posui")));
        Delete(MoreIce);
        Assert.Equal((1, true), (animator.Speed, Wears("kq_bingkuai_posui")));
    }

    [Theory]
    [InlineData("FightUtil.OnUnitStateChange(0x101, 1)")]
    [InlineData("FightUtil.OnUnitFly(0x101, 2, 0, 1, Vector3.New(0, 0, 0))")]
    public void The_dead_show_no_buffs_and_rise_with_those_that_are_left_but_ice(string death)
    {
        Muster();
        Add(Strong);
        Add(Strong);
        Add(Ice);
        Hero(Own).OnTriggerAnim();
        // Hiding and showing the dead hero must not bring the buffs back.
        Do(death + " FightUtil.OnUnitSetActive(0x101, false) FightUtil.OnUnitSetActive(0x101, true)");
        Settle();
        // Death breaks the ice, so its shatter effect is there while the lasting effect is gone.
        Assert.Equal((false, true), (Wears("endless"), Wears("kq_bingkuai_posui")));
        Assert.Empty(IconCounts());

        Do("FightUtil.OnUnitStateChange(0x101, 0)");
        Settle();
        // Strong returns with both stacks. The ice does not: speed is 1 and it has no icon, though
        // it was never deleted.
        Assert.Equal((true, 1), (Wears("endless"), Ctrl(Own).GetComponent<Animator>()!.Speed));
        Assert.Equal(["2"], IconCounts());
        Delete(Strong);
        // The ice already went with the death, so this late delete finds nothing to end and must
        // do no harm.
        Delete(Ice);
        Assert.False(Wears("endless"));
    }

    [Fact]
    public void A_buff_that_comes_after_the_death_shows_when_the_hero_rises()
    {
        Muster();
        Do("FightUtil.OnUnitStateChange(0x101, 1)");
        // The hero is already dead, so the buff is only noted and its effect and icon wait for the
        // rise.
        Add(Strong);
        Assert.False(Wears("endless"));
        Do("FightUtil.OnUnitStateChange(0x101, 0)");
        Settle();
        Assert.True(Wears("endless"));
        Assert.Equal([""], IconCounts());
    }

    [Fact]
    public void A_changed_hero_keeps_the_looks_of_its_buffs_also_on_a_weapon_that_comes_late()
    {
        Muster("unit(0x101, { hero = { id = 2 } })");
        // Buffs and change come in one script with no time between them, so the new body and
        // weapon arrive after the buffs and must take over their looks.
        Do($"buff(0x101, 1, {Strong}) buff(0x101, 1, {Hidden}) FightUtil.OnUnitChange(unit(0x101))");
        FinishLoads();
        Pass(0.2f);
        Assert.Equal(1, effects.Count);
        // Two renderers, body and weapon: the late weapon must get the shader too.
        Assert.Equal(
            ["Custom/TextureAlpha", "Custom/TextureAlpha"],
            Ctrl(Own).GetComponentsInChildren<MeshRenderer>().Select(part => part.Material!.Shader!.Name)
        );
    }

    [Fact]
    public void A_sheep_keeps_bar_icons_looks_and_way_and_the_hero_comes_back_armed()
    {
        Muster("unit(0x101, { isBoss = 1 })");
        // Leaves the bar shown but gray, with 40 hit points as a fill of 0.4. AssertAsBefore looks
        // for these values after each change of body.
        Do(
            "FightUtil.SetUnitHpMpHideOrGray(0x101, 1) FightUtil.SetUnitHpMpHideOrGray(0x101, 2) FightUtil.OnUnitHpMpChange(0x101, 1, 40, 0)"
        );
        Add(Strong);
        Add(Strong);
        Add(Hidden);
        // The walk is long enough to be still going at both checks, so a swap that stopped it
        // would show.
        Do("FightUtil.OnUnitMove(0x101, 0, 0, 9000, 0, 1000, 0, 0)");
        Add(Sheep);
        Assert.True(Wears("wool"));
        // The empty label is the sheep's own icon; Hidden has none. It goes again when the sheep
        // is deleted.
        Assert.Equal(["2", ""], IconCounts());
        AssertAsBefore();

        Delete(Sheep);
        // The returning hero must hold exactly one weapon: none would mean it came back unarmed,
        // two that the old one was kept.
        Assert.True(!Wears("wool") && Hero(Own).bp!.weapon_right!.Transform.ChildCount == 1);
        Assert.Equal(["2"], IconCounts());
        AssertAsBefore();

        Do("FightUtil.OnUnitReset(0x101)");
        Assert.Equal("Custom/role_battle", BodyShader());
        Assert.Empty(IconCounts());

        static void AssertAsBefore()
        {
            var bar = Ctrl(Own).bloodTransform!;
            Assert.Equal((true, 0.4f, 0.5f), (bar.GameObject.ActiveSelf, bar.bloodValue!.FillAmount, bar.bloodValue.Color.A));
            Assert.Equal(3, BloodRoot.ChildCount); // one bar, row and bubble
            Assert.True(Wears("endless") && Wears("ui_boss_guangquan") && Ctrl(Own).isMoving);
            Assert.Equal("Custom/TextureAlpha", BodyShader());
        }
    }

    [Theory]
    [InlineData("buff(0x101, 1, 4) buff(0x101, 3, 4)", "archer")]
    [InlineData("buff(0x101, 1, 4) buff(0x101, 3, 4) buff(0x101, 1, 4)", "sheep")]
    [InlineData("buff(0x101, 1, 4) FightUtil.OnUnitReset(0x101)", "archer")]
    [InlineData("buff(0x101, 1, 4) FightUtil.GetRole(0x101):Dispose()", null)]
    public void Of_models_that_are_loading_only_the_one_wanted_last_is_put_on(string script, string? model)
    {
        Muster("unit(0x101, { hero = { id = 2 } })");
        // The script runs before the first model is loaded, so several loads can overlap and
        // finish after they are no longer wanted.
        Do(script);
        Settle();
        // 257 is 0x101. One copy in use means that outdated loads were given back; after Dispose
        // there must be none.
        Assert.Equal(model == null ? [] : ["role_257"], CopiesInUse());
        Assert.Equal(model == "sheep", Wears("wool"));
    }

    [Theory]
    [InlineData("buff(0x101, 1, 4)", 0)]
    [InlineData("buff(0x101, 1, 4)", 0.3f)]
    [InlineData("FightUtil.OnUnitSetActive(0x101, false)", 0.3f)]
    public void A_skill_that_is_cut_short_is_reported_over_once(string script, float after)
    {
        // Has the sheep's model loaded beforehand, so that the change does not have to wait for
        // it.
        Warm("role/w_yang_skin");
        // Reports are joined, so a second one would read "250250". The 250 is the beforetm of
        // skill 1.
        Muster("unit(0x101, { backToPos = function(self, before) reports = (reports or '') .. before end })");
        var tables = ConfigAsset.Instance;
        Hero(Own).ReleaseSkill(0, tables.GetById<SkillShowConfig>(1)!, default, 0, tables.GetById<SkillConfig>(1), 1);
        Pass(after);
        Do(script);
        // Leaves time for the skill's normal end, which must not report again.
        Pass(2);
        Assert.Equal("250", Do("return reports"));
    }

    [Fact]
    public void Widgets_follow_the_head_stand_in_a_pause_and_hide_with_the_hero()
    {
        Do("FightUtil.OnUnitList { unit(0x201, { hasSuperSkill = 1 }) }");
        FinishLoads();
        var ctrl = Ctrl(Enemy);
        ctrl.ShowHbar(true);
        Pass(0.05f);
        Do("FightUtil.ShowChatText(0x201, 'ha') FightUtil.ShowSuperSkillBar(0x201, 3, 4)");
        Pass(0.05f);
        var bar = ctrl.bloodTransform!.Transform;
        // The bubble keeps a fixed offset from the bar, so following the head moves both alike.
        Assert.Equal(0, (ctrl.chatTransform!.LocalPosition - bar.LocalPosition - new System.Numerics.Vector3(-300, -160, 0)).Length(), 2);
        // With 3 of 4 given, the slider stands at 1 - 3/4 = 0.25.
        Assert.Equal(0.25f, ctrl.superSkillTransform!.GameObject.GetComponent<Slider>()!.Value);

        var place = bar.LocalPosition;
        // The unit is moved during the pause. Its bar must stay where it was and catch up only
        // after the pause ends.
        Do("FightUtil.OnBattlePause(true) FightUtil.OnUnitMove(0x201, 2, 0, 0, 0, 0, 0, 0)");
        Pass(0.05f);
        Assert.Equal((place, false), (bar.LocalPosition, ctrl.superSkillTransform.GameObject.ActiveSelf));
        Do("FightUtil.OnBattlePause(false)");
        Pass(0.05f);
        Assert.True(bar.LocalPosition.X < place.X);

        Do("FightUtil.OnUnitSetActive(0x201, false)");
        var bubble = ctrl.chatTransform.GameObject;
        Assert.Equal((false, false), (bar.GameObject.ActiveSelf, bubble.ActiveSelf));
        Do("FightUtil.OnUnitSetActive(0x201, true)");
        Assert.Equal((true, true), (bar.GameObject.ActiveSelf, bubble.ActiveSelf));
        // The bubble is switched off while the hero is hidden, so showing the hero again must not
        // bring it back.
        Do("FightUtil.OnUnitSetActive(0x201, false) FightUtil.SetChatShow(0x201, false) FightUtil.OnUnitSetActive(0x201, true)");
        Assert.False(bubble.ActiveSelf);
    }

    /// <summary>
    /// Searches the present body by node name, so it finds effects as well as parts of the model.
    /// Without a body it is false.
    /// </summary>
    static bool Wears(string name) => Hero(Own).GetBody() is { } body && RigSearch.Find(name, body) != null;

    static string BodyShader() => Ctrl(Own).GetComponentInChildren<MeshRenderer>()!.Material!.Shader!.Name;

    /// <summary>Returns the count label of each buff icon that is shown.</summary>
    static IEnumerable<string> IconCounts() =>
        Ctrl(Own).headBuffIconTransform!.GameObject.GetComponentsInChildren<Text>().Select(label => label.Content);

    void Add(int buff) => Change(1, buff);

    void Delete(int buff) => Change(3, buff);

    void Change(int dealType, int buff)
    {
        Do($"buff(0x101, {dealType}, {buff})");
        Settle();
    }

    /// <summary>
    /// Loads are finished first, so that the time that follows already works on the loaded models
    /// and widgets.
    /// </summary>
    void Settle()
    {
        FinishLoads();
        Pass(0.05f);
    }
}
