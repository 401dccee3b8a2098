/*
 * Checks two pools: CommonObjectPool, which lends out copies of templates, and CommonPool, which
 * keeps plain objects under a key. A copy goes back through Dispose, Despawn or DisposeGameObject
 * and is handed out again until it has been idle too long; a template stays while copies of it
 * live. Expiry depends on time passing, which Pass provides.
 */
using System.Numerics;
using Engine;
using kq.pool;
using Xunit;

public sealed class PoolTests : CommonTest
{
    readonly CommonObjectPool pool;

    public PoolTests() => pool = new CommonObjectPool("test", 30);

    static GameObject Template(string name) => GameObject.NewElement(name);

    [Fact]
    public void A_copy_that_was_given_back_is_handed_out_again_with_what_it_holds()
    {
        pool.AddPrefab("outer", Template("outer"));
        pool.AddPrefab("inner", Template("inner"));
        pool.AddPrefab("missing", null);
        GameObject outer = pool.Spawn("outer")!;
        GameObject inner = pool.Spawn("inner")!;
        // The inner copy hangs below the outer one. When the outer is given back, the inner must
        // return to the pool on its own and be available separately.
        inner.Transform.SetParent(outer.Transform, false);
        outer.GetComponent<PoolGameObject>()!.Dispose();
        outer.GetComponent<PoolGameObject>()!.Dispose();
        pool.Despawn(outer.GetComponent<PoolGameObject>());
        Assert.False(outer.ActiveInHierarchy || inner.ActiveInHierarchy);
        Assert.Equal("poolroot_test", inner.Transform.Parent!.GameObject.Name);
        Assert.Same(outer, pool.Spawn("outer"));
        Assert.NotSame(outer, pool.Spawn("outer")); // given back three times, kept once
        Assert.Same(inner, pool.Spawn("inner"));
        Assert.NotSame(inner, pool.Spawn("inner"));
        Assert.Null(pool.Spawn("missing"));
        Assert.False(pool.havePrefab("missing"));
    }

    /// <summary>A template may be saved hidden, as tips are, and be moved while its copies live.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void An_element_stands_where_its_template_has_it_each_time(bool isShown)
    {
        var template = GameObject.NewElement("tip");
        template.SetActive(isShown);
        template.Rect!.SizeDelta = new(100, 50);
        template.Rect.AnchoredPosition = new(10, -20);
        pool.AddPrefab("tip", template);
        // The second round gets the copy that the first has resized and scaled, after the template
        // was moved to 500, 0. It still has to stand at 10, -20, the place from before the first
        // copy was taken.
        for (int use = 0; use < 2; use++)
        {
            var copy = pool.Spawn("tip")!;
            Assert.Equal((new Vector2(10, -20), new Vector2(100, 50)), (copy.Rect!.AnchoredPosition, copy.Rect.SizeDelta));
            Assert.Equal((Vector3.One, Quaternion.Identity), (copy.Transform.LocalScale, copy.Transform.LocalRotation));
            copy.Rect.SizeDelta = new(5, 5);
            copy.Transform.LocalScale = new(3, 3, 3);
            copy.GetComponent<PoolGameObject>()!.Dispose();
            template.Rect.AnchoredPosition = new(500, 0);
        }
    }

    [Fact]
    public void Idle_copies_go_after_their_time_and_the_template_after_the_last_copy()
    {
        pool.AddPrefab("a", Template("a"));
        GameObject idle = pool.Spawn("a")!;
        GameObject used = pool.Spawn("a")!;
        // This copy is destroyed without being given back, and the pool must not count it as
        // living forever.
        GameObject lost = pool.Spawn("a")!;
        GameObjectUtil.DisposeGameObject(idle);
        // The pool was made with 30 seconds: at 29 the idle copy is still there, at 46 it is gone.
        Pass(29, 0.5f);
        Assert.True(idle != null);
        Pass(17, 0.5f);
        Assert.True(idle == null && used != null && pool.havePrefab("a"));
        EngineObject.Destroy(lost);
        EngineObject.Destroy(used);
        Pass(46, 0.5f);
        Assert.False(pool.havePrefab("a"));
    }

    [Fact]
    public void Plain_objects_expire_unless_they_are_held()
    {
        var plain = new CommonPool();
        Held held = new();
        Held free = new();
        // One object keeps a reference and the other is back at zero, so just the second may
        // expire.
        held.addref();
        free.addref();
        free.release();
        plain.add("held", held);
        plain.add("free", free);
        new GameObject("timers").AddComponent<Timer2Runner>();
        Pass(59);
        // Reading the object at 59 seconds does not prolong its life, since it is gone 10 seconds
        // later.
        Assert.Same(free, plain.getData("free"));
        TimerManager2.Reset(); // a restart
        // The reset drops the running timers. The pool has to be told, after the reset, or nothing
        // would expire any more.
        CommonPool.OnTimersReset();
        plain.add("other", "text");
        Pass(10);
        Assert.Null(plain.getData("free"));
        Assert.Equal((1, 0), (free.Disposed, held.Disposed));
        // Disposing the pool disposes what it holds, even an object that still has a reference.
        plain.Dispose();
        Assert.Equal(1, held.Disposed);
    }

    sealed class Held : BaseRefObject
    {
        public int Disposed;

        public override void Dispose() => Disposed++;
    }
}
