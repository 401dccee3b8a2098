/*
 * Checks loot from its drop to its arrival at the bag, for the items of DropItem3D and the flat
 * ones of DropItem. Drop sends a script order and returns the newest entry of the controller's
 * list. The constructor listens for the arrival message and stores the count of the item, so a
 * test that gives its drops different counts can tell from arrived which of them came in.
 */
using System.Numerics;
using Engine;
using Xunit;
using static DropItem3D;

namespace Client.Tests.Battle;

public class LootTests : FieldTest
{
    const float UntilAtRest = 4;
    const float LongestFlight = 1.1f;

    static readonly Vector3 Bag = new(-500, 280, 0);

    /// <summary>The counts of the loot items that have arrived at the bag.</summary>
    readonly List<int> arrived = [];

    public LootTests() => Messenger.AddListener<int, string>("DROP_ITEM_FLY_OVER", (count, _) => arrived.Add(count));

    /// <summary>
    /// The list is read from the controller at every use, so it shows the items as they are at that
    /// moment.
    /// </summary>
    List<DropItem3D> Items => Field.dropItemController!.itemList;

    [Theory]
    [InlineData(SPINS)]
    [InlineData(PULSES)]
    public void Loot_lands_waits_with_its_label_and_flies_to_the_bag_when_it_is_clicked(int type)
    {
        var item = Drop(type, count: 7);
        Pass(UntilAtRest);
        Assert.Equal((EDropState.Wait, 0, Vector3.One), (item.curState, item.Transform.Position.Y, item.Transform.LocalScale));
        Assert.True(item.propText!.chat!.ActiveInHierarchy);

        // Turning the camera to the item brings it to the middle of the screen, which is where the
        // click goes.
        Camera.Main!.Transform.LookAt(item.Transform.Position);
        PushedInput.Click(new Vector2(Screen.Width, Screen.Height) / 2);
        Pass(0.15f);
        // The icon is fetched while it is in flight, so that it can still be examined after the
        // arrival.
        var icon = item.icon!;
        Assert.False(item.model!.ActiveSelf || item.propText.chat.ActiveSelf);
        Pass(LongestFlight);
        Assert.Equal([7], arrived);
        Assert.True(Vector3.Distance(Bag, icon.Transform.LocalPosition) < 0.1f && !icon.ActiveInHierarchy);
    }

    [Fact]
    public void Loot_collected_in_the_air_flies_after_landing_and_that_of_another_type_just_vanishes()
    {
        Drop(SPINS, count: 1);
        Drop(PULSES, count: 2);
        Drop(type: 3, count: 3);
        Assert.Null(Field.dropItemController!.Create("lost", "icons", "gold", SPINS, 4, 0, false));
        Do("FightUtil.CollectAllDropItem()");
        Assert.All(Items, item => Assert.Equal(EDropState.DropOut, item.curState));
        Pass(UntilAtRest + LongestFlight);
        // Item 3 is missing because its type vanishes without a report. The counts are sorted,
        // since the order of arrival does not matter.
        Assert.Equal([1, 2], arrived.Order());
        Assert.Empty(Items);
    }

    [Fact]
    public void Loot_taken_back_in_flight_is_still_announced_and_serves_only_its_own_model_again()
    {
        var first = Drop(PULSES, count: 1, model: "bigbox");
        Pass(UntilAtRest);
        first.FlyOut();
        Pass(0.2f);
        Do("FightUtil.OnRecoverAllDropOutItem()");

        // Only the bigbox item is free for reuse, so a box needs a new object and the next bigbox
        // gets the old one. That one must then rest in Wait, undisturbed by its broken flight.
        Assert.NotSame(first, Drop(PULSES, count: 2, model: "box"));
        Assert.Same(first, Drop(PULSES, count: 3, model: "bigbox"));
        Pass(UntilAtRest);
        Assert.Equal([1], arrived);
        Assert.Equal([EDropState.Wait, EDropState.Wait], Items.Select(item => item.curState));
    }

    [Fact]
    public void Random_drops_arrive_at_most_once_and_a_quit_among_them_leaves_nothing()
    {
        // The fixed seed repeats the same run each time. The running count serves as a number for
        // the drop, so a double in arrived means that one drop was reported twice.
        var random = new Random(3);
        for (int count = 1; count <= 600; count++)
        {
            Drop(random.Next(1, 4), count, random.Next(2) == 0 ? "box" : "bigbox");
            if (random.Next(8) == 0)
                Field.CollectAllItem();
            if (random.Next(40) == 0)
                Field.RecoverAllItem();
            Pass(random.Next(6) * 0.05f);
            Assert.Distinct(Items);
        }
        Assert.Distinct(arrived);
        // The lower bound keeps the check for doubles from passing on an almost empty list.
        Assert.InRange(arrived.Count, 100, 400);

        Field.CollectAllItem();
        QuitBattle();
        Pass(LongestFlight);
        Assert.DoesNotContain(Scenes.Roots, root => root.Name.Contains("box") || root.Name.StartsWith("DropItem"));
        Assert.Equal(0, GameObject.Find("BloodRoot")!.Transform.ChildCount);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void The_flat_kind_falls_flies_to_its_corner_by_itself_and_is_gone(int type)
    {
        var item = DropItem.Create(type)!;
        item.DropOut(new Vector3(0, 8, 0));
        var way = new List<Vector3>();
        for (int frame = 0; frame < 600 && item != null; frame++)
        {
            way.Add(item.Transform.LocalPosition);
            Pass(0.01f);
        }
        // The variable is not assigned again, so it equals null only because the engine's
        // comparison treats a destroyed object as null. The last point in way was noted one step
        // of 0.01 s before that.
        Assert.True(item == null);
        Assert.Equal(-250, way.Min(point => point.Y));
        Assert.True(Vector3.Distance(new(600, 300, 0), way[^1]) < 40);
    }

    DropItem3D Drop(int type, int count, string model = "box")
    {
        Do($"FightUtil.DropOutItem(0x201, '{model}', 'icons', 'gold', Vector3.New({Bag.X}, {Bag.Y}, 0), {type}, {count}, 0, true)");
        return Items[^1];
    }
}
