/*
 * Checks two small parts of a panel: UIDepth, which sets the drawing order of elements and
 * effects, and UIAnimateManager, which lends an image another material and scale for a moment.
 * Orders are changed by a direct call or by the RESET_ORDERSORT broadcast, the pulse by stepping
 * the world.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class PanelPartTests : GameTest
{
    [Fact]
    public void Elements_keep_their_place_above_their_panel()
    {
        var element = GameObject.NewElement("element");
        var depth = element.AddComponent<UIDepth>();
        World.Step(0.01f);
        depth.isaddordor = true;
        depth.updateLayer(3000);
        var canvas = element.GetComponent<Canvas>()!;
        // For a layer of 3000 the depth arrives at 3030 while the canvas still shows 3020. The
        // broadcast then brings the canvas up to the stored order.
        Assert.Equal((3020, 3030, true), (canvas.SortingOrder, depth.order, element.GetComponent<GraphicRaycaster>() != null));
        Messenger.Broadcast("RESET_ORDERSORT");
        Assert.Equal(3030, canvas.SortingOrder);

        // While this component says ignore, neither a new layer nor the broadcast may touch the
        // order of 1001.
        element.AddComponent<kq.ui.ext.UICanvas>().ignore = true; // lifted by the guide
        canvas.SortingOrder = 1001;
        depth.updateLayer(100);
        Messenger.Broadcast("RESET_ORDERSORT");
        Assert.Equal(1001, canvas.SortingOrder);
    }

    [Fact]
    public void Effects_draw_at_one_order()
    {
        var effect = new GameObject("effect").AddComponent<UIDepth>();
        var renderer = effect.GameObject.AddComponent<SpriteRenderer>();
        effect.isUI = false;
        effect.order = 150;
        effect.setorder();
        Assert.Equal(150, renderer.SortingOrder);
        renderer.SortingOrder = -5;
        effect.showorder();
        // Reading the order back from the renderer stops at zero, so -5 becomes 0.
        Assert.Equal(0, effect.order);
    }

    [Fact]
    public void A_pulse_ends_with_the_image_as_it_was()
    {
        var pump = new GameObject("gameroot").AddComponent<UIAnimateManager>();
        var image = GameObject.NewElement("image").AddComponent<Image>();
        var own = image.Material = new Material(Shader.Find("UI/Custom/Default"));
        World.Step(0.01f);
        UIAnimateManager.AddItem_res(image);
        World.Step(0.05f);
        var worn = image.Material;
        Assert.NotSame(own, worn);
        Assert.Equal((2, 1.25f), (Math.Round(worn.GetFloat("_Strength"), 2), image.Transform.LocalScale.X));
        UIAnimateManager.AddItem_res(image); // a second call restarts the animation
        // At 0.13 seconds after the first call the borrowed material is still on, so the second
        // call did start the time again. After 0.13 seconds of its own the pulse is over.
        World.Step(0.08f);
        Assert.Same(worn, image.Material);
        World.Step(0.05f);
        Assert.Same(own, image.Material);
        Assert.Equal((Vector3.One, true, null), (image.Transform.LocalScale, worn == null, pump.getItem(image.Transform.InstanceId)));

        UIAnimateManager.AddItem_res(image);
        // Read before the image is destroyed, as the entry is looked up by it afterwards.
        int id = image.Transform.InstanceId;
        EngineObject.DestroyImmediate(image.GameObject);
        World.Step(0.01f);
        Assert.Null(pump.getItem(id));
    }
}
