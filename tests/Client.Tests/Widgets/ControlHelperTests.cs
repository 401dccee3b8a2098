/*
 * Drives controls with scripts and pushed pointer events, then reads their state or what listeners
 * recorded. Element builds each control in the middle of the screen, so the points given to Click
 * and Drag count from its centre. It also hands the control to Lua as "it", replacing the one
 * before, so a script that needs several objects gets the others through Give. Click and Drag run
 * their own frames, while the animations are stepped by hand.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>The dropdown, the scrollbar, and what the guide does to a control.</summary>
public sealed class ControlHelperTests : ElementTest
{
    /// <summary>
    /// The first round picks item 0, which is already current, and the second picks item 1. "1"
    /// therefore means that the repeat stayed silent, "0 1" that it was reported.
    /// </summary>
    [Theory]
    [InlineData("", 0, "1")]
    [InlineData("it.m_AlwaysCallback = true", 0, "0 1")]
    [InlineData("it.m_AlwaysCallback = true it.m_UseBase = true", 1, "1")]
    public void A_dropdown_reports_the_current_item_again_only_when_asked_to(string script, int checkedItems, string reported)
    {
        var dropdown = Element<DropdownEx>(
            """
            <Image/><DropdownEx template="#list"/>
            <object name="list" id="list" rect="t 0,-100 100x200" active="false"><object name="Viewport" rect="fill 0,0,0,0">
              <object name="Content" rect="t 0,0 100x40"><object name="item" rect="t 0,0 100x40"><Image/><Toggle/></object></object>
            </object></object>
            """
        );
        Do(
            "it:AddOptionsStrs { 'a' } it:AddOption 'b' values = {} it.OnValueChanged:AddListener(function(v) values[#values + 1] = v end)"
                + script
        );
        for (int item = 0; item < 2; item++)
        {
            Click(default);
            Assert.Equal(checkedItems, dropdown.GetComponentsInChildren<Toggle>().Count(toggle => toggle.IsOn));
            // The control's lower edge is at -50 and an item is 40 high, so item 0 has its middle
            // at -70 and item 1 at -110.
            Click(new(0, -70 - 40 * item));
            Assert.False(dropdown.IsOpen);
        }
        Assert.Equal(reported, Do("return table.concat(values, ' ')"));
    }

    [Fact]
    public void A_template_gives_a_dropdown_options_that_each_copy_has_for_itself()
    {
        var dropdown = Element<DropdownEx>(
            """
            <Text/>
            <DropdownEx captionText="#root.Text" value="1"><field name="options"><item text="a"/><item text="b"/></field></DropdownEx>
            """
        );
        Assert.Equal("b", dropdown.CaptionText!.text);
        // The copy is made before the script changes the list; a shared list would show the
        // changes in both.
        var copy = GameObject.Instantiate(dropdown.GameObject, root).GetComponent<DropdownEx>()!;
        Do("it.Options:Add(DropdownOption.New('c')) it.Options[0].Text = 'z'");
        Assert.Equal(["z", "b", "c"], dropdown.Options.Select(option => option.Text));
        Assert.Equal(["a", "b"], copy.Options.Select(option => option.Text));
    }

    [Fact]
    public void A_scrollbar_announces_a_press_once()
    {
        var heard = Listen("SmallMap_ScrollBar_PointerDown");
        var bar = Element<ScrollbarEx>(
            "<Image/><ScrollbarEx handleRect='#handle'/><object name='handle' id='handle' rect='fill 0,0,0,0'/>"
        );
        Drag(default, new(20, 0), new(50, 0));
        Assert.Equal(("ScrollBar_PointerDown", 1), (heard(), bar.Value));
    }

    [Fact]
    public void The_guide_lifts_a_control_above_its_shade_and_puts_it_back()
    {
        var control = Element<GuideButtonHelp>("<Image/><Button/><UIDepth order='30'/><GuideButtonHelp/>");
        var shade = Show<Canvas>(
            "<object name='shade' rect='fill 0,0,0,0'><Canvas overrideSorting='true' sortingOrder='1000'/><GraphicRaycaster/><Image/></object>"
        );
        Give("it", control);
        Give("shade", shade.GameObject);
        int clicks = 0;
        control.GetComponent<Button>()!.OnClick.AddListener(() => clicks++);
        // The rows build on each other, as each script meets the state the one before it left. The
        // first removes what was never added.
        foreach (
            var (script, reachable) in new[]
            {
                ("it:RemoveComp() it:RemoveSelfComp()", false),
                ("it:AddComp() LuaMessenger.Broadcast 'RESET_ORDERSORT'", true),
                ("it:RemoveComp() it:AddComp()", true),
                ("it:SetUISortingOrder(shade, -2)", false),
                ("it:SetUISortingOrder(shade, 2)", true),
                ("it:RemoveSelfComp()", false),
            }
        )
        {
            clicks = 0;
            Do(script);
            Frames();
            Click(default);
            Assert.True(clicks == (reachable ? 1 : 0), script);
        }
        Assert.Null(control.GetComponent<Canvas>());
    }

    [Fact]
    public void The_guides_animations_run_side_by_side_on_their_own_elements()
    {
        var ring = Element<Image>("<Image/>");
        var label = Element<Text>("<Text/>");
        Element<GuideButtonHelp>("<GuideButtonHelp/>");
        Give("ring", ring);
        Give("label", label);
        Do(
            """
            it:AddTweenWidth(ring.Rect, 0, 320, 1)
            it:AddTweenHeight(label.Rect, 20, 40, 1, Ease.Linear):OnComplete(function() done = true end)
            it:PlayAnimQuan(nil, ring.GameObject, 1)
            it:DoText(label, "<b>一二三四</b>", 1)
            """
        );
        World.Step(0.25f);
        World.Step(0.25f);
        // Half of the second has passed. An exponential ease-in gives 2^(10 * (0.5 - 1)) = 1/32
        // there, so the width is 320 / 32 = 10; the linear height is 20 + 20 / 2 = 30.
        AssertNear(new(10, 100), ring.Rect.Size);
        AssertNear(new(100, 30), label.Rect.Size);
        // The fill is 1 - 0.5 * 0.5 = 0.75. Half of the four characters show, with the tags left
        // out of the count and the bold closed.
        Assert.Equal((0.75f, "<b>一二</b>"), (ring.FillAmount, label.text));
        Frames(30);
        Assert.Equal("true", Do("return done"));
    }
}
