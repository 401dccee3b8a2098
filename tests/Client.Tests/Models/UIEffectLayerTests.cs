/*
 * Tests the layer that shows effects, stubs, roles and dissolves on UI panels, mainly through the
 * sorting orders it hands out and what it leaves behind. An Add returns an id, which ItemGo turns
 * into the shown object and Remove takes back. Where a test calls Warm first, the effect comes
 * from the pool inside Add and can be checked at once; the others wait with FinishLoads. Many
 * cases take something away in between, such as the panel, the element or the pooled copy, and
 * then check that listeners are released and other owners are not touched.
 */
using System.Numerics;
using Engine;
using kq.ui.ext;
using Xunit;

namespace Client.Tests.Models;

public class UIEffectLayerTests : PanelModelTest
{
    const string Spark = "effect/spark";

    [Theory]
    [InlineData("Add(fx, target, zero, one, rot, nil)", 13, 0)]
    [InlineData("Add(fx, target, zero, one, rot, nil, true)", 14, 0)]
    [InlineData("Add(fx, target, up, zero, one, rot, nil)", 13, 14)]
    [InlineData("Add(fx, target, up, zero, one, rot, function() end, true)", 13, 14)]
    [InlineData("AddNew(fx, target, up, zero, one, rot, nil, 1)", 14, 13)]
    public void Scripts_sort_effects_above_the_panel_or_beside_an_element_also_with_a_pooled_copy(string call, int order, int liftedTo)
    {
        // The expected orders of 13 and 14 show which canvases count: the one at 1200 and the one
        // at 40, which is marked to be ignored, must not lift the effect above them.
        foreach (int nested in new[] { 12, 1200, 40 })
        {
            var canvas = UICanvas.On(Element());
            canvas.sortingOrder = nested;
            canvas.ignore = nested == 40;
        }
        Element("target");
        var up = Element("up");
        Do("fx, target, up = 'effect/layered', GameObject.Find('target'), GameObject.Find('up')");
        Do("zero, one, rot = Vector3.New(0, 0, 0), Vector3.New(1, 1, 1), Quaternion.New(0, 0, 0, 1)");

        // The second round gets the copy that the first one gave back. It must reach the same
        // orders, so nothing may remain from the first use.
        for (int round = 0; round < 2; round++)
        {
            uint id = uint.Parse(Do("return UIEffectLayer.instance:" + call));
            FinishLoads();
            Assert.Equal(order, OrderOf(layer.ItemGo(id)));
            // Here 0 means that the element has no canvas.
            Assert.Equal(liftedTo, up.GetComponent<Canvas>()?.SortingOrder ?? 0);
            layer.Remove(id);
            // The element had no canvas before, so the one added to lift it has to go with the
            // effect.
            Assert.Null(up.GetComponent<Canvas>());
        }
    }

    /// <summary>Each effect on a button ends after the next one has begun. The button has a sorting order of its own, 0 for none.</summary>
    [Theory]
    [InlineData(10, 0, 15)]
    [InlineData(10, 50, 55)]
    [InlineData(1100, 0, 1104)]
    [InlineData(1100, 1120, 1120)]
    public void A_button_does_not_rise_with_its_effects_and_keeps_what_it_had(int panelOrder, int own, int lifted)
    {
        Warm(Spark);
        panel.GetComponent<Canvas>()!.SortingOrder = panelOrder;
        var button = Element("button");
        if (own > 0)
            button.AddComponent<Canvas>().SortAt(own);
        // Kept to compare the components afterwards, both the instances and their order.
        var before = button.GetComponents<Component>();
        // No effect has the id 0, so the first Remove in the loop does nothing.
        uint last = 0;
        for (int tap = 0; tap < 15; tap++)
        {
            uint next = layer.Add(Spark, Element("icon", button), button, Zero, One, Unturned);
            layer.Remove(last);
            last = next;
            // Only two values are allowed over all 15 taps. With a panel at 10 and no order of its
            // own the button may be at 14 or 15, so gaining one per tap would fail by the third
            // tap at the latest. The effect is drawn just below the button.
            Assert.InRange(button.GetComponent<Canvas>()!.SortingOrder, lifted - 1, lifted);
            Assert.Equal(button.GetComponent<Canvas>()!.SortingOrder - 1, OrderOf(layer.ItemGo(last)));
        }

        layer.Remove(last);
        // A canvas that was added for the effects is gone, and one that the button had is still
        // the same object with its old order.
        Assert.Equal(before, button.GetComponents<Component>());
        Assert.Equal(own, button.GetComponent<Canvas>()?.SortingOrder ?? 0);
    }

    [Fact]
    public void Effects_stay_beside_an_element_that_is_sorted_anew_and_leave_it_there()
    {
        Warm(Spark);
        var element = Element();
        uint id = layer.Add(Spark, panel, element, Zero, One, Unturned);
        // The element gets a new order while the effect is shown. The effect has to follow it to
        // 219, one below the element's 220.
        element.AddComponent<UIDepth>().updateLayer(200); // the panel opens again, further up
        Assert.Equal((220, 219), (element.GetComponent<Canvas>()!.SortingOrder, OrderOf(layer.ItemGo(id))));
        layer.Remove(id);
        // The order now comes from UIDepth, so removing the effect must neither bring back the old
        // state nor switch off the override.
        Assert.Equal((220, true), (element.GetComponent<Canvas>()!.SortingOrder, element.GetComponent<Canvas>()!.OverrideSorting));
    }

    [Fact]
    public void A_button_that_a_script_raises_beside_its_effects_stays_there()
    {
        Warm(Spark);
        var button = Element("button");
        button.AddComponent<Canvas>().SortAt(40);
        var icon = Element("icon", button);
        uint first = layer.Add(Spark, icon, button, Zero, One, Unturned);
        // This raises the button to 70, the panel's 10 plus 60, while an effect holds it lifted.
        // The next effect lifts it from there to 75, and after the last Remove it returns to 70
        // and not to the 40 it began with.
        button.AddComponent<GuideButtonHelp>().SetUISortingOrder(panel, 60);
        uint second = layer.Add(Spark, icon, button, Zero, One, Unturned);
        Assert.Equal((75, 74), (button.GetComponent<Canvas>()!.SortingOrder, OrderOf(layer.ItemGo(second))));
        layer.Remove(first);
        layer.Remove(second);
        Assert.Equal(70, button.GetComponent<Canvas>()!.SortingOrder);
    }

    [Fact]
    public void Effects_beside_a_button_of_the_guide_do_not_stay_above_all_panels()
    {
        Warm(Spark);
        var button = Element("button");
        var guide = button.AddComponent<GuideButtonHelp>();
        guide.AddComp();
        uint id = layer.Add(Spark, button, button, Zero, One, Unturned);
        // The guide had raised the button, and the effect with it. When the guide lets go, the
        // effect must come down to 11, one above the panel.
        guide.RemoveComp();
        Assert.Equal(11, OrderOf(layer.ItemGo(id)));
    }

    [Fact]
    public void An_effect_is_placed_and_moved_while_it_loads_and_afterwards()
    {
        uint id = layer.Add(Spark, Element(), Zero, new(2), Unturned, Listener("placed"));
        // The effect does not exist yet, so the position is kept until it arrives. On arrival 50
        // is taken off the depth: z = 3 becomes -47.
        layer.UpdatePos(id, 1, 2, 3, 2);
        FinishLoads();
        var effect = layer.ItemGo(id)!;
        Assert.Equal(
            ("spark", new Vector3(1, 2, -47), Layers.UI, "placed"),
            (effect.Name, effect.Transform.LocalPosition, effect.Layer, Calls)
        );
        Assert.True(effect.ActiveInHierarchy);

        // Once the effect is there, the position is taken as given, without that shift in depth.
        // The parts below the effect are on the layer UIEffect, while the effect itself was placed
        // on UI.
        layer.UpdatePos(id, 4, 5, 6, 2);
        Assert.Equal(
            (new Vector3(4, 5, 6), Layers.UIEffect),
            (effect.Transform.LocalPosition, effect.Transform.GetChild(0).GameObject.Layer)
        );
    }

    [Fact]
    public void An_effect_that_is_not_wanted_or_not_there_calls_nothing_and_leaves_nothing()
    {
        AllowMissingBundles();
        ExpectError("failed to add effect prefab:" + Spark);
        var listeners = Enumerable.Range(0, 4).Select(i => Listener("call" + i)).ToList();
        var doomed = Element();

        // Without a parent no request is made, and the id 0 says so.
        Assert.Equal(0u, layer.Add(Spark, null, Zero, One, Unturned, listeners[0]));
        layer.Remove(layer.Add(Spark, Element(), Zero, One, Unturned, listeners[1]));
        layer.Add(Spark, doomed, Zero, One, Unturned, listeners[2]);
        layer.Add("effect/nothing", Element(), Zero, One, Unturned, listeners[3]);
        // The element has to go while its effect is still loading, so that the answer finds no
        // parent.
        EngineObject.DestroyImmediate(doomed);
        FinishLoads();

        Assert.Equal(("", 0), (Calls, layer.Count));
        // A listener that will not be called still has to be released, or its Lua function would
        // be held on to.
        Assert.DoesNotContain(listeners, listener => listener.IsSet);
        Assert.Empty(CopiesInUse());
    }

    [Fact]
    public void Effects_of_closed_panels_do_not_widen_the_reserve_of_window_orders()
    {
        Warm(Spark);
        for (int i = 0; i < 20; i++)
        {
            var dialog = Element();
            var listener = Listener("placed");
            layer.Add(Spark, dialog, Element("up", dialog), Zero, One, Unturned, listener);
            // One effect at a time needs no more than the basic reserve of 5. If effects of
            // destroyed dialogs still counted, the number would grow during these 20 rounds.
            Assert.Equal(5, UILayer.AddEffectLayers);
            EngineObject.Destroy(dialog);
            Pass(0.1f);
            Assert.False(listener.IsSet);
        }
        // Two effects that live on the same panel at the same time do widen the reserve, from 5 to
        // 6.
        layer.Add(Spark, panel, Element(), Zero, One, Unturned);
        layer.Add(Spark, panel, Element(), Zero, One, Unturned);
        Assert.Equal(6, UILayer.AddEffectLayers);
    }

    [Fact]
    public void An_effect_that_went_back_with_its_pooled_element_is_not_taken_from_its_next_owner()
    {
        Warm(Spark);
        var cell = Load("effect/ground");
        uint old = layer.Add(Spark, cell, Zero, One, Unturned);
        var effect = layer.ItemGo(old);
        // The effect hangs below the cell and goes back to the pool together with it, though its
        // id was not removed.
        GiveBack(cell);
        uint next = layer.Add(Spark, Element(), Zero, One, Unturned);

        // The old id must not reach the effect any more, since the same copy now belongs to
        // "next".
        layer.Remove(old);

        Assert.Same(effect, layer.ItemGo(next));
    }

    [Fact]
    public void A_stub_follows_its_element_hides_with_its_panel_and_goes_with_it()
    {
        Warm(Spark);
        var element = Element();
        // A stub is not a child of the element, so it has to be moved along each frame, whereas
        // the effect added next moves with its parent.
        var stub = layer.AddStub(element, new(0, 5, 0), One, Unturned);
        var child = layer.ItemGo(layer.Add(Spark, element, Zero, One, Unturned))!;
        element.Transform.LocalPosition = new(30, 0, 0);
        Pass(0.1f);
        Assert.Equal(element.Transform.TransformPoint(new(0, 5, 0)), stub.Transform.Position);

        panel.BroadcastMessage("OnBlur");
        // A stub made while the panel is covered has to be hidden as well. The child effect stays
        // active, as only stubs are switched off.
        var late = layer.AddStub(element, Zero, One, Unturned);
        Pass(0.1f);
        Assert.Equal((false, false, true), (stub.ActiveSelf, late.ActiveSelf, child.ActiveSelf));
        LuaUtil.ContinueEff(element);
        Assert.True(stub.ActiveSelf && late.ActiveSelf);

        // The stubs are hidden when the element is destroyed, so removal must not depend on their
        // being visible.
        LuaUtil.HideEff(element);
        EngineObject.Destroy(element);
        Pass(0.1f);
        // A destroyed engine object compares equal to null.
        Assert.True(stub == null && late == null);
        Assert.Equal(0, layer.Count);
    }

    [Fact]
    public void A_covered_row_that_goes_back_to_its_pool_takes_its_stubs_from_view_and_not_those_of_its_next_owner()
    {
        Warm("effect/ground");
        // The order matters: the first run gives its row back while covered, and the second gets
        // that row from the pool. Its stub must be seen although the row was covered in its
        // earlier use.
        Assert.Equal("False True", string.Join(' ', new[] { true, false }.Select(IsSeenAfter)));

        bool IsSeenAfter(bool goesBack)
        {
            var row = Load("effect/ground");
            row.Transform.SetParent(panel.Transform, false);
            var stub = layer.AddStub(row, Zero, One, Unturned);
            Pass(0.1f);
            Assert.True(stub.ActiveInHierarchy);
            if (goesBack)
            {
                row.BroadcastMessage("OnBlur");
                GiveBack(row);
            }
            Pass(0.1f);
            // A stub counts as seen only if it is active and its scale is not zero, so either way
            // of hiding it is accepted.
            return stub.ActiveInHierarchy && stub.Transform.LossyScale != Zero;
        }
    }

    [Fact]
    public void The_weapons_of_a_role_are_drawn_above_the_panel_too()
    {
        uint id = layer.AddRole("role/hero", "axe_l", Element(), Zero, One, Unturned);
        FinishLoads();
        // The two renderers are the hero's body and the axe. OrderOf would look only at the first,
        // so both are compared here.
        Assert.Equal([11, 11], layer.ItemGo(id)!.GetComponentsInChildren<Renderer>().Select(renderer => renderer.SortingOrder));
    }

    [Theory]
    [InlineData(1, 0.8f)]
    [InlineData(2, 0.2f)]
    public void A_dissolve_runs_on_a_copy_and_ends_once_also_when_a_second_one_overlaps(int type, float early)
    {
        var image = Element().AddComponent<Image>();
        var listener = Listener("first");
        layer.PlayUIImageDisSolve(image, type, 0.5f, listener);
        Pass(0.1f);
        // After 0.1 of 0.5 seconds a fifth has passed. Type 1 runs down from 1 and is at 0.8, type
        // 2 runs up from 0 and is at 0.2.
        Assert.Equal(early, image.Material!.GetFloat("_BurnAmount"), 0.01);
        Assert.True(image.Material.Has("_BurnAmount") && image.Material.IsKeywordOn("DISSOLVEA"));

        layer.PlayUIImageDisSolve(image, type, 1, Listener("second"));
        // The first dissolve ends now and calls its listener, but the second still runs on the
        // same image, so the material has to stay until that one is done.
        Pass(0.5f);
        Assert.Equal("first", Calls);
        Assert.NotNull(image.Material);
        Pass(1);
        Assert.Equal(("first; second", null, false), (Calls, image.Material, listener.IsSet));
    }

    [Fact]
    public void A_dissolve_whose_image_is_gone_ends()
    {
        var image = Element().AddComponent<Image>();
        var listener = Listener("ended");
        // With 60 seconds to run, only the loss of the image can end the dissolve within this
        // test. Its listener is released without a call.
        layer.PlayUIImageDisSolve(image, 2, 60, listener);
        EngineObject.Destroy(image.GameObject);
        Pass(0.1f);
        Assert.Equal(("", false), (Calls, listener.IsSet));
    }
}
