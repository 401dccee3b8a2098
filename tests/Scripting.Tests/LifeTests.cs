/*
 * Checks how long objects and handles live when the host's collector and Lua's both have a say.
 * Weak script tables and ObjectCount show what is still alive, and CollectAll alternates the two
 * collectors, since what one side frees can release something on the other. The counts allow a few
 * survivors, because a real leak would leave nearly all of the objects.
 */
namespace Scripting.Tests;

/// <summary>Objects and handles that live and die on either side.</summary>
public class LifeTests : HostTest
{
    [Fact]
    public void DestroyedObjectsAreNilErrorsAndNull()
    {
        // Kill leaves the script's variable u in place. It is still a value that can be asked and
        // printed, but the same object read from the host's map arrives as nil.
        Do("u = game.Unit.New() other = game.Unit.New() other.friends.u = u Tool.Kill(u)");
        Assert.Equal("true false true", Do("return IsNull(u), IsNull(other), IsNull(nil)"));
        Assert.Equal("true false", Do("return game.Unit.op_Equality(u, nil), game.Unit.op_Equality(other, nil)"));
        Assert.Equal("nil (destroyed)", Do("return other.friends.u, tostring(u)"));
        Assert.Contains("Unit is destroyed", Fails("return u.Speed").Message);
    }

    /// <summary>A reference cycle through both heaps: a host object holds a script listener, which holds the object.</summary>
    [Fact]
    public void CirclesEndWithTheirObject()
    {
        // The function holds u and the event of u holds the function, so neither collector can see
        // the whole circle. Only Kill breaks it; the weak keys count the functions left.
        Do(
            """
            weak = setmetatable({}, { __mode = 'k' })
            for i = 1, 2000 do
              local u = game.Unit.New()
              local f = function(v) return u end
              weak[f] = 1 u:add_Moved(f) Tool.Kill(u)
            end
            """
        );
        CollectAll();
        Assert.InRange(double.Parse(Do("local n = 0 for _ in pairs(weak) do n = n + 1 end return n")), 0, 4);
    }

    [Fact]
    public void AttachedValuesLiveAsLongAsScriptsHoldTheirObject()
    {
        Do("kept = game.Unit.New() weak = setmetatable({}, { __mode = 'k' })");
        var kept = host.Value("kept")!;
        Assert.Null(host.Attached(kept));
        for (int i = 0; i < 100; i++)
        {
            object unit = host.Run("u = game.Unit.New() local own = u f = function() return own end weak[f] = 1 return u", "=test")![0]!;
            // The handle is disposed at once, so after this the attachment alone keeps f alive.
            // Round 0 attaches to kept; the others attach a function to the very object that it
            // captures, which must not keep the pair alive.
            using (var f = host.Function("f")!)
                host.Attach(i == 0 ? kept : unit, f);
        }
        Do("u, f = nil");
        CollectAll();
        // At least one must remain, since kept is still held by a script global.
        Assert.InRange(double.Parse(Do("local n = 0 for _ in pairs(weak) do n = n + 1 end return n")), 1, 4);
        using (var attached = host.Attached(kept) as LuaFunctionRef)
            Assert.IsType<Unit>(attached!.Call()![0]);
        host.Attach(kept, null);
        Assert.Null(host.Attached(kept));
        Do("Tool.Kill(kept)");
        Assert.Null(host.Attached(kept));
    }

    /// <summary>Random hand-over, holding and dropping under both collectors: a held value always means its object.</summary>
    [Fact]
    public void IdentityHoldsUnderBothCollectors()
    {
        // The function put fails if a slot already holds a different script value for the same
        // object. Its junk table gives Lua's collector work.
        Do(
            """
            held = {}
            function put(i, o) local junk = { i, {} } if held[i] ~= nil and o ~= nil and not rawequal(held[i], o) then error('identity lost') end held[i] = o end
            function check(i, o) if not rawequal(held[i], o) then error('wrong object') end end
            """
        );
        CollectAll();
        int before = host.ObjectCount;
        var random = new Random(5);
        // The first half are units, which can be forgotten; the second half are plain library
        // objects.
        var objects = Enumerable.Range(0, 6000).Select(i => i < 3000 ? new Unit() : (object)new Version(i, 0)).ToArray();
        var held = new bool[objects.Length];
        using (var put = host.Function("put")!)
        using (var check = host.Function("check")!)
            for (int n = 0; n < 1_000_000; n++)
            {
                int i = random.Next(objects.Length);
                switch (random.Next(4))
                {
                    case 0:
                        put.Invoke(i, (object?)null);
                        held[i] = false;
                        break;
                    case 1:
                        put.Invoke(i, objects[i]);
                        held[i] = true;
                        break;
                    // The array held mirrors the script's table. Without this condition check
                    // would compare an empty slot and fail.
                    case 2 when held[i]:
                        check.Invoke(i, objects[i]);
                        break;
                    case 3 when i < 3000 && random.Next(50) == 0:
                        // The slot is emptied before the object is replaced, or the next put would
                        // meet the old unit and report a lost identity.
                        put.Invoke(i, (object?)null);
                        held[i] = false;
                        LuaHost.Forget((Unit)objects[i]);
                        objects[i] = new Unit();
                        break;
                }
                if (n % 200_000 == 0)
                    host.Collect();
            }
        Do("held = {}");
        CollectAll();
        // Once scripts hold nothing, the host's table of objects must shrink back to its size
        // before the loop.
        Assert.Equal(before, host.ObjectCount);
    }

    [Fact]
    public void AnotherHostStartsAfterOneWasClosedWithLiveHandles()
    {
        Do("keep = game.Unit.New() function f() return 1 end Tool.later = f");
        var f = host.Function("f")!;
        var unit = (Unit)host.Value("keep")!;
        host.Dispose();
        // Handles and delegates that outlive their host do nothing when called, and can still be
        // disposed.
        Assert.Null(f.Call());
        Tool.later!();
        f.Dispose();

        // The field is assigned again so that the test's own Dispose closes the new host.
        host = Start();
        host.OfferModule("tool", "Tool");
        using var id = host.Run("return function(u) return u.name .. require('tool').Add(0, 1) end")![0] as LuaFunctionRef;
        // The unit was made under the closed host and must cross into the new one. Its name 'u'
        // and the sum 1 give 'u1'.
        Assert.Equal(["u1"], id!.Call(unit)!);
    }
}
