/*
 * Tests pictures of 3D models inside UI elements. A ModelImage gets a slot built from
 * rootTemplate, with a camera, lights and a render texture of its own, and the models it asks for
 * are placed below that slot. Requests are answered later unless the model is pooled, so the tests
 * warm paths or call FinishLoads to choose which answer comes first. Shown lists the copies below
 * a picture's slot, and CopiesInUse shows what has not gone back to the pool. Slots stand apart in
 * the world, 1500 units from one to the next.
 */
using System.Numerics;
using Engine;
using kq.ui.ext;
using Xunit;

namespace Client.Tests.Models;

public class ModelImageTests : PanelModelTest
{
    const string NoParent = "Load Model Not Find Parent!!!!!!!!!!!";

    [Fact]
    public void New_slots_go_on_along_the_row_and_freed_ones_are_placed_by_rows()
    {
        var images = Enumerable.Range(0, 25).Select(_ => WithSlot()).ToList();
        // New slots stay in one row: 24 * 1500 = 36000.
        Assert.Equal(new Vector3(36000, 0, 0), PlaceOf(images[24]));

        images[24].DestroyModelImage();
        EngineObject.DestroyImmediate(images[1].GameObject);

        // The lowest free index is taken first, whatever the order of freeing. Reused places are
        // laid out in rows of 20: index 1 is at x = 1500, and index 24 is row 1, column 4, so x =
        // 6000 and y = 1500.
        Assert.Equal([new Vector3(1500, 0, 0), new Vector3(6000, 1500, 0)], [PlaceOf(WithSlot()), PlaceOf(WithSlot())]);

        static Vector3 PlaceOf(ModelImage image) => image.GetModelRoot()!.Transform.Position;
    }

    [Fact]
    public void A_picture_has_its_elements_size_and_a_brightness_and_projection_of_its_own()
    {
        AllowMissingBundles();
        var image = NewImage();
        var empty = NewImage();
        // An element without a size still needs a valid texture, so the picture falls back to 1 by
        // 1.
        empty.GameObject.Rect!.SizeDelta = Vector2.Zero;
        image.ShowFx("effect/spark", 400, 0.5f, Zero);
        empty.Show("role/none_pbr");
        image.SetImageLight(0.3f);

        var slot = image.GetModelRoot()!;
        var other = empty.GetModelRoot()!;
        Assert.Equal((200, 100, 1, 1), (slot.renderTexture!.Width, slot.renderTexture.Height, other.width, other.height));
        // The light is set on one picture only; a material shared between them would change the
        // other one as well.
        Assert.Equal((0.3f, 1), (slot.rawImage!.Material!.GetFloat("_Light"), other.rawImage!.Material!.GetFloat("_Light")));
        Assert.Equal((true, 2.5f, false), (slot.camera!.Orthographic, slot.camera.OrthographicSize, other.camera!.Orthographic));
        Assert.Equal([true, false, false, true], slot.lightArr!.Concat(other.lightArr!).Select(light => light!.ActiveSelf));
        // Lets the running loads end inside the test.
        FinishLoads();
    }

    [Fact]
    public void A_picture_follows_its_elements_size_and_is_drawn_only_while_the_element_is_shown()
    {
        Warm("role/hero", "effect/spark");
        var image = NewImage();
        // A second viewer of the same texture. Sizes are read through it, so a resize that left
        // other viewers with the old texture would show.
        var shared = Element().AddComponent<RawImage>();
        image.ShowFx("role/hero", 400, 1, Zero);
        var slot = image.GetModelRoot()!;
        shared.Texture = slot.renderTexture;
        image.GameObject.Rect!.SizeDelta = new(60, 40); // as a layout does at the end of the frame
        Assert.Equal((60, 40), SizeOf(shared));
        var mark = Element();
        mark.Transform.SetParent(image.Transform, false);
        image.ShowSub("effect/spark", mark, Zero, One, Unturned, null, "");
        Pass(0.1f);

        for (int width = 100; width <= 300; width += 50)
        {
            image.GameObject.Rect.SizeDelta = new(width, 200);
            // The element changes again after each 0.02 s, and the texture waits until the size
            // has stood still for a moment.
            Pass(0.02f, 0.02f);
            Assert.Equal((60, 40), SizeOf(shared)); // no texture for each step of the growth
        }
        Pass(0.04f, 0.02f);
        Assert.Equal((300, 200), SizeOf(shared));
        // The orthographic size is half the height of the view in world units, so it has to grow
        // with the texture or the model would grow instead.
        Assert.Equal(2.5f, slot.camera!.OrthographicSize); // the model is as large on the screen as before
        var seen = slot.camera.WorldToScreen(slot.GetComponentInChildren<UIEffectFollow>()!.Transform.Position);
        // The mark sits in the middle of its element, which is (150, 100) in a picture of 300 by
        // 200.
        Assert.True(Vector3.Distance(new(150, 100, 11), seen) < 0.1f, $"{seen}");

        panel.SetActive(false);
        Pass(0.1f);
        Assert.False(slot.camera.Enabled);
        panel.SetActive(true);
        Pass(0.1f);
        Assert.True(slot.camera.Enabled);
        slot.camera.Enabled = false; // a script holds the picture
        Pass(0.1f);
        // The camera is already off when the panel closes, so reopening must not switch it on: the
        // picture gives back only what it took itself.
        panel.SetActive(false);
        Pass(0.1f);
        panel.SetActive(true);
        Pass(0.1f);
        Assert.False(slot.camera.Enabled);
        panel.SetActive(false);
        Pass(0.1f);
        panel.SetActive(true);
        slot.camera.Enabled = true; // the script lets it go on as it opens the panel
        Pass(0.1f);
        Assert.True(slot.camera.Enabled);

        slot.width = slot.height = 1024; // a script wants a sharper one
        slot.SetTexture(slot.rawImage!);
        // Once a script has set a size and called SetTexture, the picture no longer follows its
        // element.
        image.GameObject.Rect.SizeDelta = new(200, 200);
        Pass(0.1f);
        Assert.Equal(1024, slot.renderTexture!.Width);

        static (int, int) SizeOf(RawImage picture) => (picture.Texture!.Width, picture.Texture.Height);
    }

    [Fact]
    public void A_rider_shows_once_its_horse_is_there_and_the_same_pair_again_changes_nothing()
    {
        // With the rider pooled and the horse still to load, the rider comes first and has to be
        // kept at scale zero.
        Warm("role/other");
        var image = NewImage();
        image.onload = Listener("rider");
        image.onload2 = Listener("horse");
        image.ShowModelHasHorse("role/other", "pony", new(1, 0, 0), One, Unturned);
        Assert.Equal(Zero, image.scale);
        FinishLoads();
        // The pair is the same, so the new position and scale are ignored: the callbacks below are
        // not called again, and the horse stays at x = 1.
        image.ShowModelHasHorse("role/other", "pony", Zero, new(3), Unturned);

        Assert.Equal("rider 'role/other'; horse", Calls);
        Assert.Equal(("z_horse_point", new Vector3(1, 0, 0)), (image._target!.Parent!.Name, image._horsetarget!.LocalPosition));
        Assert.Equal(0.54, image._target.LossyScale.X, 0.001);
        Assert.True(image.target!.GetComponent<Animator>()!.GetBool("qima"));

        image.DestroyModelImage(); // ends the rider's callback, but not the horse's
        image.ShowModelHasHorse("role/other", "pony", Zero, One, Unturned);
        FinishLoads();
        Assert.Equal("rider 'role/other'; horse; horse", Calls);
    }

    [Fact]
    public void A_replaced_model_keeps_its_list_position_and_is_not_taken_from_another_picture()
    {
        Warm("role/hero");
        var first = NewImage();
        var second = NewImage();
        first.Show("role/hero");
        first.ShowAndLight("", "role/other", Zero, One, Unturned);
        second.Show("role/hero");
        FinishLoads();
        // The replaced hero went back to the pool and second took that very copy, but first's list
        // still has it at index 0.
        Assert.Equal([second.target, first.target], first.modelList);

        // Drops the stale entry without touching second's model. first's own model moves up to
        // index 0, so the next call with 0 removes that one.
        first.OnDestroyModel(0);
        Assert.True(first.target != null && second.target != null);
        first.OnDestroyModel(0);
        Assert.Null(first.target);
        first.ShowAndLight("", "role/other", Zero, One, Unturned);
        Assert.Equal(["role/other"], Shown(first));
    }

    [Fact]
    public void With_reuse_models_pile_up()
    {
        var image = NewImage();
        image.ShowModelByReuse("role/hero", true);
        image.Show("role/other");
        FinishLoads();
        // Sorted, because the order in which the two loads end is not part of the test.
        Assert.Equal(["role/hero", "role/other"], Shown(image).Order());
    }

    [Fact]
    public void What_could_not_be_loaded_can_be_asked_for_again()
    {
        var image = NewImage();
        image.ShowHorse2("pony", Zero, One, Unturned);
        models.Reset(); // the pending request is answered with nothing
        // If the failed request still counted as the current one, this equal request would be
        // skipped and nothing would be shown.
        image.ShowHorse2("pony", Zero, One, Unturned);
        FinishLoads();
        Assert.Equal(["horse/pony"], Shown(image));
    }

    [Fact]
    public void A_missing_slot_template_and_a_model_that_comes_after_the_end_are_reported()
    {
        ExpectError("load prefab error:prefab/none.vaskel", NoParent);
        var image = NewImage();
        image.rootTemplate = "prefab/None";
        image.Show("role/hero");
        // Without a slot, calls like this one must pass without an exception.
        image.SetCamera(One, Unturned);
        Assert.Null(image.GetModelRoot());

        image.rootTemplate = "prefab/slot";
        image.Show("role/hero");
        // The picture ends while its model is loading. The late copy finds no parent, which is
        // logged, and must go back to the pool.
        EngineObject.DestroyImmediate(image.GameObject);
        FinishLoads();
        Assert.Empty(CopiesInUse());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_end_of_the_element_gives_back_all_that_the_picture_holds(bool everShown)
    {
        var element = Element();
        // An element that was never active has not woken its component, so the cleanup must work
        // without that step too.
        element.SetActive(everShown);
        var image = element.AddComponent<ModelImage>();
        image.rootTemplate = "prefab/slot";
        // The assignments inside the list set the callbacks and keep them at hand, to see later
        // that their script references were released.
        var listeners = new[] { image.onload = Listener("rider"), image.onload2 = Listener("horse"), Listener("effect") };
        image.ShowModelHasHorse("role/hero", "pony", Zero, One, Unturned);
        image.ShowSub("effect/spark", Element(), Zero, One, Unturned, listeners[2], "");
        // A model put into this list from outside is given back with the others.
        image.unparentmodellist.Add(Load("role/other"));
        FinishLoads();

        EngineObject.Destroy(element);
        Pass(0.2f);

        Assert.DoesNotContain(listeners, listener => listener.IsSet);
        Assert.Empty(CopiesInUse());
        Assert.Equal(0, ModelImageManager.instance.root.ChildCount);
    }

    [Fact]
    public void An_effect_in_the_picture_is_drawn_over_its_element_and_belongs_to_it_alone()
    {
        Warm("effect/spark", "effect/ground");
        var image = NewImage();
        var first = Element();
        var second = Element();
        image.ShowSub("effect/spark", first, Zero, One, Unturned, null, "");
        Pass(0.1f);
        // Replaces the first element's spark, whose copy goes to the pool and can be handed to the
        // second element on the next line.
        image.ShowSub("effect/ground", first, Zero, One, Unturned, null, "");
        image.ShowSub("effect/spark", second, new(0, 10, 0), One, Unturned, Listener("placed"), "star");
        second.Transform.LocalPosition = new(30, -20, 0);
        Pass(0.1f);

        LuaUtil.HideEff(first); // the pooled spark was once this element's effect
        var spark = Assert.Single(image.GetModelRoot()!.GetComponentsInChildren<UIEffectFollow>());
        var seen = image.GetModelRoot()!.camera!.WorldToScreen(spark.Transform.Position);
        // The middle of a 200 by 100 picture is (100, 50). The element's shift of (30, -20) and
        // the effect's offset of 10 upwards give (130, 40).
        Assert.True(Vector3.Distance(new(130, 40, 11), seen) < 0.1f, $"{seen}");
        Assert.Equal("placed 'star'", Calls);

        EngineObject.Destroy(first);
        Pass(0.1f);
        Assert.Equal(["effect/spark"], Shown(image));
    }

    [Fact]
    public void After_random_shows_and_closings_each_picture_has_the_model_asked_for_last()
    {
        AllowMissingBundles();
        AllowError(NoParent);
        string[] roles = ["role/hero", "role/other", "role/none"];
        // A fixed seed makes a failing run repeatable.
        var random = new Random(19);
        var images = new[] { NewImage(), NewImage(), NewImage() };
        string[][] expected =
        [
            [],
            [],
            [],
        ];

        for (int step = 1; step <= 1000; step++)
        {
            int i = random.Next(images.Length);
            expected[i] = Act(ref images[i], roles[random.Next(roles.Length)]);
            if (random.Next(6) == 0)
                models.ClearPoolModel(); // the next requests are slow, and later ones overtake them
            // Takes a copy and gives it straight back, so that foreign requests mix with those of
            // the pictures.
            if (random.Next(4) == 0)
                models.LoadModelNew(roles[random.Next(2)], 0, 0, (copy, _) => GiveBack(copy as GameObject));
            if (random.Next(3) == 0)
                World.Step(0.02f);
            // Checking only after five steps lets requests overlap, since Check finishes the
            // loads.
            if (step % 5 == 0)
                Check();
        }

        // Does one random thing to the picture and returns the paths it must show in the end. The
        // image is passed by ref because one case puts a new picture in its place.
        string[] Act(ref ModelImage image, string role)
        {
            string[] alone = role == "role/none" ? [] : [role];
            switch (random.Next(8))
            {
                case 0:
                    EngineObject.DestroyImmediate(image.GameObject);
                    image = NewImage();
                    return [];
                case 1:
                    image.DestroyModelImage();
                    return [];
                case 2:
                    image.ShowHorse2("pony", Zero, One, Unturned);
                    return ["horse/pony"];
                case 3:
                    image.ShowAndLight("", role, Zero, One, Unturned);
                    return alone;
                case 4 or 5:
                    string horse = random.Next(4) == 0 ? "none" : "pony";
                    image.ShowModelHasHorse(role, horse, Zero, One, Unturned);
                    // Without a rider nothing is shown, not even the horse; without a horse the
                    // rider stands alone. The horse is listed first because the rider hangs below
                    // it.
                    return alone is [] || horse == "none" ? alone : ["horse/pony", role];
                default:
                    image.Show(role);
                    return alone;
            }
        }

        void Check()
        {
            FinishLoads();
            World.Step(0.02f);
            Assert.Equal(expected, images.Select(Shown));
            // The total finds copies that have left their picture but never reached the pool.
            Assert.Equal(expected.Sum(paths => paths.Length), CopiesInUse().Count);
            Assert.All(images, image => Assert.True(image._target?.IsChildOf(image.GetModelRoot()!.Transform) != false));
        }
    }

    /// <summary>
    /// A picture has no slot before its first request or after it was closed, which counts as
    /// showing nothing.
    /// </summary>
    static string[] Shown(ModelImage image) => image.GetModelRoot() is { } slot ? CopiesBelow(slot.Transform) : [];

    ModelImage NewImage()
    {
        var image = Element().AddComponent<ModelImage>();
        image.rootTemplate = "prefab/slot";
        return image;
    }

    ModelImage WithSlot()
    {
        var image = NewImage();
        // Makes the slot without asking for a model.
        image.CreateStub();
        return image;
    }
}
