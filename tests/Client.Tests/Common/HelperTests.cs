/*
 * Checks small shared helpers: sorting by named properties, an object pool, components that hide
 * an object for a while, and a container that injects properties. Each test stands alone and
 * builds what it needs.
 */
using Engine;
using Xunit;

public class HelperTests : CommonTest
{
    sealed record Player(string name, int level, long id);

    [Fact]
    public void Lists_are_sorted_by_several_properties()
    {
        List<Player> players = [new("b", 1, 3), new("c", 2, 2), new("a", 1, 1), new("c", 2, 0)];
        string Order() => string.Concat(players.Select(p => p.name + p.id + " "));

        new ListSortUtil<Player>(players, ["id"]).Sort();
        // Without flags the order is descending.
        Assert.Equal("b3 c2 a1 c0 ", Order());
        new ListSortUtil<Player>(players, ["level", "name"], [false, true]).Sort();
        // Level descends and name ascends. The two c entries tie on both and stay as they were.
        Assert.Equal("c2 c0 a1 b3 ", Order());
        Assert.Throws<ArgumentNullException>(() => new ListSortUtil<Player>(players, ["nothing"]).Sort());
    }

    [Fact]
    public void A_pool_hands_out_what_came_back_last()
    {
        int made = 0;
        var cleaned = new List<string>();
        var pool = new ObjectPool<string>(() => "new" + ++made, cleaned.Add);
        pool.DisposeObject("a");
        pool.DisposeObject("b");
        // A null is not stored, or the first GetObject would return it instead of "b".
        pool.DisposeObject(null);
        Assert.Equal(["b", "a", "new1"], [pool.GetObject(), pool.GetObject(), pool.GetObject()]);
        pool.DisposeObject("a");
        pool.DisposeObject("b");
        pool.Clear();
        // Only Clear cleans: had the earlier returns been cleaned too, the list would hold more
        // than these two.
        Assert.Equal(["a", "b"], cleaned);
        Assert.Equal(0, pool.Length);
    }

    [Fact]
    public void Delayed_objects_hide_and_come_back()
    {
        var late = new GameObject();
        late.AddComponent<yanshi>().time = 1;
        var effect = new GameObject();
        effect.AddComponent<Delay>().begin();
        World.Step(0.5f);
        Assert.False(late.ActiveSelf || effect.ActiveSelf);
        // Brings the total to 1.5 seconds, past the delay of 1 set above.
        for (int i = 0; i < 4; i++)
            World.Step(0.25f);
        Assert.True(late.ActiveSelf && effect.ActiveSelf);
    }

    sealed class Left
    {
        [Inject]
        public Right right { get; set; } = null!;
    }

    sealed class Right
    {
        [Inject]
        public Left left { get; set; } = null!;

        [Inject]
        public Context binder { get; set; } = null!;
    }

    [Fact]
    public void Singletons_may_refer_to_each_other()
    {
        var context = new Context();
        context.Bind<Left>();
        context.Bind<Right>();
        var left = context.Get<Left>();
        // The circle can close only if an instance is already known to the context while its own
        // properties are being filled.
        Assert.Same(left, left.right.left);
        Assert.Same(context, left.right.binder);
        // HandClock was not bound, and the message must name it.
        Assert.Contains("HandClock", Assert.Throws<InvalidOperationException>(() => context.Get<HandClock>()).Message);
    }
}
