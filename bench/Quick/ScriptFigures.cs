/*
 * Times calls between C# and Lua in both directions, and counts the bytes they allocate. Loop,
 * Listeners and Body repeat inside a Lua function that is invoked once with the count, so the cost
 * of entering it is spread over all passes; CallFunction and CallTable repeat on the C# side,
 * because there the entry itself is timed. All but Start work on Host, which is made at need and
 * shared while its manager lives.
 */
using System.Diagnostics;
using Engine;
using ProtoCmd;
using Scripting;

namespace Bench.Quick;

/// <summary>Calls between host and scripts: none of them may allocate on the host's side.</summary>
internal static class ScriptFigures
{
    public static readonly Figure[] Figures =
    [
        new("start the script host, all classes open", 150, "ms", Start, IsCold: true),
        new("script reads a property", 60, "ns", () => Loop("s = u.Speed")),
        new("script sets a property", null, "ns", () => Loop("u.Speed = i")),
        new("script calls a method with 3 floats", 85, "ns", () => Loop("u:MoveTo(i, 2, 3)")),
        new("script calls a method with a vector", null, "ns", () => Loop("u:SetPosition(v)")),
        new("script gets a vector", null, "ns", () => Loop("s = u:GetPosition()")),
        // the script compiler would move a plain read out of the loop
        new("script reads the clock, not compiled", null, "ns", () => Loop("s = Time.time", compiled: false)),
        new("host calls a script function with 3 numbers", 40, "ns", CallFunction),
        new("host calls a script table's function by name", null, "ns", CallTable),
        new("bytes allocated by 1000 of each", 0, "B", () => Allocated()),
        new("16,000 script listeners of one event come and go", 30, "ms", Listeners),
        new("pb.decode of a list of 3 KB", 100, "µs", () => Body("decode(class, body)") / 1000),
        new("pb.encode of a list of 3 KB", null, "µs", () => Body("encode(class, list)") / 1000),
    ];

    private static LuaHost Host
    {
        // Makes a manager only when there is none, and then registers the bench bindings, from
        // which Compile takes BenchUnit. Start calls NewManager directly, so its time does not
        // include them.
        get
        {
            if (LuaManager.Instance == null)
                Scripting.Bindings.benchBindings.RegisterAll(NewManager().luaState!);
            return LuaManager.Instance!.luaState!;
        }
    }

    private static LuaManager NewManager()
    {
        Figure.EmptyWorld();
        return new GameObject("gameroot").AddComponent<LuaManager>();
    }

    private static Reading Start()
    {
        long start = Stopwatch.GetTimestamp();
        NewManager();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    /// <summary>
    /// Pastes the body into a loop over i, with u, v, pb and s as locals: "s = u.Speed" becomes
    /// "for i = 1, n do s = u.Speed end". The caller owns the returned reference and disposes of
    /// it.
    /// </summary>
    private static LuaFunctionRef Compile(string body) =>
        (LuaFunctionRef)
            Host.Run(
                $$"""
                local u, v, pb = BenchUnit.New(), Vector3.New(1, 2, 3), require("pb")
                return function(n) local s for i = 1, n do {{body}} end end
                """
            )![0]!;

    private static Reading Loop(string body, bool compiled = true)
    {
        using LuaFunctionRef loop = Compile(body);
        // Given a function, jit.off stops compilation for that function alone, so the other
        // figures keep the compiler.
        if (!compiled)
            ((LuaFunctionRef)Host.Run("return jit.off")![0]!).Call(loop);
        return Figure.Nanoseconds(n => loop.Invoke(n));
    }

    private static Reading Listeners()
    {
        // Each function closes over its own i, which makes 16,000 distinct listeners. One pass
        // adds them all and then removes them in the same order, so a pass, not a listener, is the
        // unit timed.
        using var round = (LuaFunctionRef)
            Host.Run(
                """
                local listeners = {}
                for i = 1, 16000 do listeners[i] = function() return i end end
                return function(n)
                  for _ = 1, n do
                    for i = 1, #listeners do LuaMessenger.AddListener("bench", listeners[i]) end
                    for i = 1, #listeners do LuaMessenger.RemoveListener("bench", listeners[i]) end
                  end
                end
                """
            )![0]!;
        return Figure.Nanoseconds(n => round.Invoke(n)) / 1e6;
    }

    private static Reading CallFunction()
    {
        using var f = (LuaFunctionRef)Host.Run("return function(a, b, c) end")![0]!;
        return Figure.Nanoseconds(n =>
        {
            while (n-- > 0)
                f.Invoke(1f, 2f, 3f);
        });
    }

    private static Reading CallTable()
    {
        using var t = (LuaTableRef)Host.Run("return { SetVec = function(self, x, y) end }")![0]!;
        return Figure.Nanoseconds(n =>
        {
            while (n-- > 0)
                CallTable(t);
        });
    }

    private static void CallTable(LuaTableRef t)
    {
        if (!t.Begin("SetVec", out LuaCall call))
            return;
        call.Add(1f);
        call.Add(2f);
        call.Run();
    }

    private static double Allocated()
    {
        using LuaFunctionRef loop = Compile("s = u.Speed u.Speed = i u:MoveTo(i, 2, 3) u:SetPosition(v) s = u:GetPosition()");
        using var t = (LuaTableRef)Host.Run("return { SetVec = function(self, x, y) end }")![0]!;
        long before = 0;
        for (int round = 0; round < 3; round++)
        {
            // Taken anew in each of the three rounds, so the result covers the last one. One-time
            // allocations of the first two rounds are left out.
            before = GC.GetAllocatedBytesForCurrentThread();
            loop.Invoke(1000);
            for (int i = 0; i < 1000; i++)
                CallTable(t);
        }
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }

    private static Reading Body(string call)
    {
        byte[] body = new byte[65536];
        // Write returns the length used, and the range copies just that part, so the script gets
        // the message without the unused rest of the buffer.
        body = body[..CodecBenchmarks.NewList().Write(body)];
        // The list is decoded once before the loop because encode needs it; the decode figure
        // bears that one extra pass too, spread over n.
        using var loop = (LuaFunctionRef)
            Host.Run(
                $$"""
                local pb = require("pb")
                return function(n, class, body) local list = pb.decode(class, body) for i = 1, n do pb.{{call}} end end
                """
            )![0]!;
        return Figure.Nanoseconds(n => loop.Invoke(n, nameof(stOutCityBuildingListUserCmd), body));
    }
}
