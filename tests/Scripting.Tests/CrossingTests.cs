/*
 * Runs small Lua chunks against a live host and compares what comes back, so that conversions are
 * tested from the script's side and the host's together. The theories go through Do, which joins a
 * chunk's results with spaces and writes nil, true and false as Lua does. The later facts also use
 * the host's own handles: functions, tables and started calls. A handle stands for a script value
 * until it is disposed, so those tests hold it in a using. Within one test the chunks share their
 * globals, and later steps rely on what earlier ones left.
 */
namespace Scripting.Tests;

/// <summary>The values and calls that cross between scripts and host.</summary>
public class CrossingTests : HostTest
{
    /// <summary>
    /// Whole numbers print without a fraction, because Do formats the doubles that come back. An
    /// overload is chosen by value: Random(1, 5) takes the int form, but one fraction, as in
    /// Random(1, 5.5), is enough for the float form. In the row with marks the list starts as 4, 5;
    /// after Add(6) and m[0] = 9 it reads 956. The sort function there returns (b - a) / 10, which
    /// is only 0.1 for neighbours, so its sign has to survive the way to the host's integer
    /// comparison to give 541.
    /// </summary>
    [Theory]
    // overloads: by kind, by count
    [InlineData("return Tool.Random(1, 5), Tool.Random(1, 5.5), Tool.Random(0.5, 2)", "int float float")]
    [InlineData("local u = game.Unit.New() return Tool.Child(u, 'a'), Tool.Child(u, 2), Tool.Child(u)", "path index none")]
    [InlineData("return Tool.Kind(Vector2.New(1, 2)), Tool.Kind(Vector3.New(1, 2, 3)), Tool.Kind({}), Tool.Kind('x')", "2 3 table String")]
    [InlineData("local h = game.Hero.New() return h:Describe(1), h:Describe('x')", "hero 1 unit x")]
    // optional, open, out and ref parameters
    [InlineData("local u = game.Unit.New() return u:Greet() .. u:Greet('all', 1)", "hi you hi you hi all ")]
    [InlineData("return Tool.Join('-', 1, 'b', true)", "1-b-True")]
    [InlineData("local a, b = Tool.TryGet('7') local c, d = Tool.TryGet('x') return a, b, c, d", "true 7 false 0")]
    [InlineData("return game.Unit.New():Swap(1, 2)", "2 1")]
    // constructors, constants, static and inherited members, names that are keywords
    [InlineData("local u = game.Unit.New('Lin') return u.name, tostring(u), u.weight, u.lock", "Lin Unit Lin 70 shut")]
    [InlineData("game.Unit.made = 0 game.Hero.New() return game.Unit.made, game.Unit.LIMIT, game.Hero.Badge.New(9).Value", "1 40 9")]
    [InlineData("local h = game.Hero.New() h.made = 7 return game.Unit.made, h.made, h.LIMIT", "7 7 40")]
    [InlineData("return game.Tone.Low, game.Unit.New().tone, game.Unit.New().mode", "3 200 1")]
    [InlineData("local u = game.Unit.New() u.tone = game.Tone.Low u.mode = 2 return u.tone, u.mode", "3 2")]
    [InlineData("Tool.flag = true return Tool.flag, Half.Open()", "true 1")]
    // texts and bytes, also with zeros; numbers as texts
    [InlineData("return #Tool.Echo('a\\0\\255b'), Tool.Text('雁回关'), Tool.Text(5), Tool.Text(0.25)", "4 雁回关 5 0.25")]
    // halves round to even
    [InlineData("return Tool.Round(2.5), Tool.Round(3.5), Tool.Round(-0.4)", "2 4 0")]
    [InlineData("local u = game.Unit.New() local a = u.rank u.rank = 3 local b = u.rank u.rank = nil return a, b, u.rank", "nil 3 nil")]
    // a negative number for an unsigned argument keeps its bits
    [InlineData("return Tool.UInt(-1), Tool.UInt(-2^31), Tool.UInt(2^32 - 1)", "4294967295 2147483648 4294967295")]
    [InlineData("return Tool.Round(2^32 - 1), Tool.Round(2^31)", "-1 -2147483648")]
    // numbers that were cut out of a text
    [InlineData(
        "return Tool.Add('1', ' 2 '), Tool.Round('2.5'), Tool.UInt('-1'), Tool.Random('1', '5'), Tool.Text('05')",
        "3 2 4294967295 int 05"
    )]
    [InlineData("local u = game.Unit.New() u:SetPos(Vector3.New('1', 2, 3)) return u.position.x", "1")]
    // small structs
    [InlineData(
        "local u = game.Unit.New() u:SetPos(Vector3.New(1, 2, 3) * 2 + Vector3.New(1)) local p = u.position return p.x, p.y, p.z, p == u:GetPos()",
        "3 4 6 true"
    )]
    [InlineData("local u = game.Unit.New() local t = u.tint t.g = 1 u.tint = t return tostring(u.tint), Tint.New(0.5).a", "(1, 1, 0, 1) 1")]
    [InlineData("return tostring(Tool.Turn(Quaternion.New(1, 2, 3, 4)))", "(-1, -2, -3, 4)")]
    // arrays by copy, lists and maps themselves
    [InlineData("return Tool.Sum({1, 2, 3}), table.concat(Tool.Numbers()), Tool.Total({a = 1, b = 2})", "6 123 3")]
    [InlineData(
        "local m = game.Unit.New().marks m:Add(6) m[0] = 9 return #m, m.Count, m[0], m[2], m:Contains(5), table.concat(m:ToTable())",
        "3 3 9 6 true 956"
    )]
    [InlineData(
        "local u = game.Unit.New() local f = u.friends f.a = u f['b c'] = u f.b = nil f['b c'] = nil return f.Count, f.a == u, f.x, f:ContainsKey('a')",
        "1 true nil true"
    )]
    [InlineData(
        "local m = game.Unit.New().marks m:Add(1) m:Sort() local up = table.concat(m:ToTable()) m:Sort(function(a, b) return (b - a) / 10 end) return up, table.concat(m:ToTable())",
        "145 541"
    )]
    // a class that was not written for scripts
    [InlineData(
        "local b = Builder.New('a') b:Append('b'):Append(1):Append(0.5) return tostring(b), b.Length, pcall(function() return b.Clear end)",
        "ab10.5 6 false test:1: StringBuilder has no member 'Clear'"
    )]
    [InlineData("return Tool.NameOf(game.Hero), Tool.NameOf('game.Unit')", "Hero Unit")]
    // identity, and classes that scripts do not know
    [InlineData("local u = game.Unit.New() return Tool.Opaque(u) == u, tostring(Tool.Foreign())", "true 1.2")]
    public void Values(string code, string expected) => Assert.Equal(expected, Do(code));

    /// <summary>
    /// The ids are handed over as text because a Lua number is a double, exact only up to 2^53 =
    /// 9007199254740992. The second row adds 2^53 and 2^53 + 1 and takes 2^53 away again; doubles
    /// would end at ...992, not ...993. Two separately made equal integers must also find the same
    /// table key, be rawequal and report the type number.
    /// </summary>
    [Theory]
    [InlineData("local v = Tool.ULong('18446744073709551615') return tostring(Tool.ULong(v))", "18446744073709551615")]
    [InlineData("return tostring(Tool.Long('9007199254740992') + Tool.Long('9007199254740993') - 9007199254740992)", "9007199254740993")]
    [InlineData(
        "local a, b = Tool.Long('-9223372036854775808'), Tool.Long('-9223372036854775808') local t = { [a] = 1 } return a == b, t[b], rawequal(a, b), a < 0, type(Tool.Long(5))",
        "true 1 true true number"
    )]
    [InlineData(
        "return 'id ' .. Tool.Long('9223372036854775807') .. ' ' .. tostring(Tool.Long('4611686018427387903'))",
        "id 9223372036854775807 4611686018427387903"
    )]
    [InlineData(
        "local u = game.Unit.New() u.id = '12345678901234567890' return u.id == Tool.ULong('12345678901234567890'), u.id",
        "true 12345678901234567890"
    )]
    public void LongIntegersKeepEveryDigit(string code, string expected) => Assert.Equal(expected, Do(code));

    [Fact]
    public void ScriptFunctionsBecomeEqualDelegates()
    {
        // remove_Moved gets f in a second crossing, so both crossings must give delegates that
        // compare equal. Otherwise f would stay subscribed and Fire(7) would bring n from 5 to 12.
        Assert.Equal(
            "5",
            Do(
                "local u, n = game.Unit.New(), 0 local f = function(v) n = n + v end u:add_Moved(f) u:Fire(5) u:remove_Moved(f) u:Fire(7) return n"
            )
        );
        // The second function returns nothing, and that has to count as false instead of failing.
        Assert.Equal(
            "yes no",
            Do(
                "local u = game.Unit.New() local f = function(t, n) return t == 'text' and n == 3 end return u:Ask(f), u:Ask(function() end)"
            )
        );
        // Reading the field must give back the very function that was stored, not a wrapper around
        // its delegate. Both results are taken before nil clears the field.
        Assert.Equal(
            "<4> true none",
            Do(
                "local u = game.Unit.New() local f = function(i) return '<' .. i .. '>' end u.label = f local a, b = u:Label(4), u.label == f u.label = nil return a, b, u:Label(4)"
            )
        );
        int called = 0;
        // The opposite direction: a host lambda that a script calls like a function of its own.
        Tool.later = () => called++;
        Do("Tool.later()");
        Assert.Equal(1, called);
        // The error starts in a script, passes through the host's event and arrives at the host
        // again with its text.
        Assert.Contains("in event", Fails("local u = game.Unit.New() u:add_Moved(function() error('in event') end) u:Fire(1)").Message);
    }

    /// <summary>Large script bases make an unknown global an error, or load its module then.</summary>
    [Fact]
    public void AFunctionIsMissingAlsoWhereItsLookUpFails()
    {
        // Looking up Late defines it on first use, while another unknown name raises an error
        // inside the lookup itself.
        Do(
            """
            setmetatable(_G, { __index = function(_, name)
              if name == 'Late' then Late = { Open = function() return 5 end } return Late end
              error('undefined variable ' .. name, 2)
            end })
            """
        );
        // The lookup already fails at Panel, before Open is reached. The caller gets null and no
        // exception, and the error text is kept in LookupFault.
        Assert.Null(host.Function("Panel.Open"));
        Assert.Contains("undefined variable Panel", host.LookupFault);
        Assert.False(host.Begin("Panel.Open", out _));
        Assert.Null(host.Value("panel"));
        // Here the same hook loads the table in the middle of the path, so the lookup goes on to
        // Open.
        using var late = host.Function("Late.Open")!;
        Assert.Equal([5.0], late.Call()!);
        // A lookup that succeeds clears the fault of the failed ones before it.
        Assert.Null(host.LookupFault);
    }

    [Fact]
    public void HandlesReadAndWriteScriptValues()
    {
        // The values 7 and 8 form the array part of t, and deep is reachable only through the
        // metatable.
        Do(
            "function id(...) return ... end t = { a = 1.5, s = 'x', f = function(self, v) self.got = v return v, 2 end, 7, 8, nest = {} } setmetatable(t, { __index = { deep = 4 } })"
        );
        using var id = host.Function("id")!;
        // Trailing nulls count: 300 go in and 300 come out. That is also far more than the 20
        // stack slots that Lua guarantees to a C function.
        Assert.Equal(300, id.Call(new object?[300])!.Length);
        Assert.Equal([1.0, null, "x", null], id.Call(1, null, "x", null)!);
        // A call without results gives null, not an empty array, which is why Do falls back to an
        // empty one.
        Assert.Null(id.Call());

        using var t = (LuaTableRef)host.Value("t")!;
        // Get<int> rounds 1.5 to the even 2, reads deep through __index and gives 0 for a missing
        // field. Length counts only 7 and 8.
        Assert.Equal(
            (1.5, 2, 4, "x", 0, 2),
            (t.Get("a"), t.Get<int>("a"), t.Get<int>("deep"), t.Get<string>("s"), t.Get<int>("none"), t.Length)
        );
        Assert.Equal([7.0, 8.0], t.ToArray());
        // The table passes itself as the first argument, so 5 arrives as v and not as self.
        Assert.Equal([5.0, 2.0], t.Call("f", 5)!);
        Assert.Null(t.Call("none"));
        Assert.Equal("5", Do("return t.got"));
        // A started call also has the table as self already; only the further arguments are added
        // before Run.
        Assert.True(t.Begin("f", out var call));
        call.Add(2.5f);
        Assert.Equal(2.5f, call.Run<float>());
        Do("object = setmetatable({ v = 4 }, { __index = { tell = function(self, a) return self.v + a end } })");
        using var o = (LuaTableRef)host.Value("object")!;
        Assert.True(o.Begin("tell", out call)); // methods of a script class
        call.Add(1);
        Assert.Equal(5, call.Run<int>());
        Assert.False(o.Begin("none", out _));
        // The handle is gone before the script reads the field. The table lives on because t
        // refers to it.
        using (var made = t.NewTable("made"))
            made!.Set("k", 3);
        Assert.Equal("3", Do("return t.made.k"));
        // Numeric keys are filtered out and the rest sorted, as Lua's pairs has no fixed order.
        // The keys got and made come from the steps above; deep is missing because pairs does not
        // follow __index.
        Assert.Equal(["a", "f", "got", "made", "nest", "s"], t.Pairs().Select(p => p.Key).OfType<string>().Order());
        // A field of the wrong kind throws, unlike a missing one.
        Assert.Throws<InvalidCastException>(() => t.Get<int>("s"));

        Assert.Null(host.Function("t.deep")); // inherited fields are no functions of the table
        Assert.Null(host.Function("no.such.thing"));
        using var same = host.Function("id")!;
        // Two lookups give two handles that are equal because they mean the same function.
        Assert.Equal(id, same);
        same.Dispose();
        // A second Dispose must do nothing. If it released a reference again, id could lose its
        // function, which the last line checks.
        same.Dispose();
        Assert.NotEqual(id, same);
        Assert.Null(same.Call(1));
        Assert.Equal([1.0], id.Call(1)!);
    }
}
