/*
 * Provokes errors in scripts, in host members and in callbacks nested between them, and checks
 * both the text that arrives and that work can go on afterwards. Fails runs a chunk that must
 * throw a LuaException, while the chunks that catch their own errors go through Do and return what
 * they caught. Tool.Call is the usual way to put a host frame between two script frames. The last
 * test counts outcomes in a long loop: of 120000 rounds every seventh fails, which makes 17142,
 * and every third yields, which makes 40000.
 */
namespace Scripting.Tests;

/// <summary>Failures cross in both directions and leave both sides able to go on.</summary>
public class FailureTests : HostTest
{
    /// <summary>
    /// The expected text is only a part of the message. A leading 'test:1:' is the chunk name and
    /// line that Lua puts before an error. The overflow rows lie just past what is accepted: UInt
    /// takes -2^31 by its bits but not -2^31 - 1, and rank refuses 2^32, one more than the largest
    /// value that fits 32 bits. ULong has no such rule for negative numbers, so -1 overflows there.
    /// An error value whose __tostring fails itself must still give a message, and endless
    /// recursion through Tool.Call must end in an error and not in a crash of the process.
    /// </summary>
    [Theory]
    [InlineData("game.Unit.New():Fail('boom')", "test:1: boom")]
    [InlineData("game.Unit.New().Speed = 'x'", "game.Unit.Speed: argument 1: number expected, got text")]
    [InlineData("game.Unit.New():MoveTo(1, 2)", "game.Unit.MoveTo: argument 3: number expected, got nil")]
    [InlineData("local u = game.Unit.New() u.MoveTo(1, 2, 3)", "Unit expected (call with ':')")]
    [InlineData("game.Unit.New():SetPos(Vector2.New(1, 2))", "argument 1: Vector3 expected, got Vector2")]
    [InlineData("game.Unit.New():Secret()", "Unit has no member 'Secret'")]
    [InlineData("game.Unit.New().LIMIT = 1", "Unit cannot change 'LIMIT'")]
    [InlineData("return game.Unit.name", "game.Unit has no member 'name'")]
    [InlineData("game.Unit.New().marks:Shuffle()", "List has no member 'Shuffle'")]
    [InlineData("game.Unit.New().marks:Sort(function() error('in order') end)", "in order")]
    [InlineData("game.Unit.New().marks = 1", "cannot change 'marks'")]
    [InlineData("Half.Shut()", "Half has no member 'Shut'")]
    [InlineData("return game.Unit.New().marks[2]", "index 2 is outside of a list of 2")]
    [InlineData("Tool.Random('a')", "no form of Random takes these arguments")]
    [InlineData("Tool.Sum({ 1, 'x' })", "Tool.Sum: argument 1: element 2: number expected, got text")]
    [InlineData("Tool.Total({ a = {} })", "Tool.Total: argument 1: element a: number expected, got table")]
    [InlineData("Tool.Echo(io.stdout)", "text expected, got userdata")]
    [InlineData("Tool.Round(1e300)", "Tool.Round: argument 1: overflow")]
    [InlineData("Tool.UInt(-2^31 - 1)", "Tool.UInt: argument 1: overflow")]
    [InlineData("Tool.UInt(0/0)", "Tool.UInt: argument 1: overflow")]
    [InlineData("Tool.Long(2^63)", "Tool.Long: argument 1: overflow")]
    [InlineData("Tool.Long(Tool.ULong('18446744073709551615'))", "Tool.Long: argument 1: overflow")]
    [InlineData("Tool.ULong(-1)", "Tool.ULong: argument 1: overflow")]
    [InlineData("game.Unit.New().rank = 2^32", "game.Unit.rank: argument 1: overflow")]
    [InlineData("game.Unit.New():SetPos({ x = 1, y = {}, z = 1 })", "argument 1: Vector3 expected, got table")]
    [InlineData("game.Unit.New():SetPos(Vector3.New(1, 'far', 1))", "argument 1: a number as 'y' of Vector3 expected, got text")]
    // a call that fails on nil names the argument, also one that was left out
    [InlineData("Tool.Length(nil)", "test:1: Tool.Length: argument 1 is nil (Object reference")]
    [InlineData("Tool.Length()", "test:1: Tool.Length: argument 1 is nil (Object reference")]
    [InlineData("game.Unit.New():Befriend(nil, game.Unit.New())", "test:1: game.Unit.Befriend: argument 1 is nil (")]
    [InlineData("local function f() error('oops') end f()", "oops")]
    [InlineData("error({})", "table:")]
    [InlineData("error(setmetatable({}, { __tostring = function() error('again') end }))", "without text")]
    [InlineData("local function r() return 1 + r() end r()", "stack overflow")]
    [InlineData("x = = 1", "unexpected symbol")]
    [InlineData("function rec() Tool.Call(rec) end rec()", "nested too deep")]
    [InlineData("Tool.Call(function() Tool.Call(function() game.Unit.New():Fail('deep') end) end)", "deep")]
    public void ReachTheHostWithTheirText(string code, string expected)
    {
        Assert.Contains(expected, Fails(code).Message);
        // The same host has to work normally after the failure, including after a stack overflow
        // or a syntax error. An unbalanced stack or a leftover error would show up here.
        Assert.Equal("3", Do("return Tool.Add(1, 2)"));
    }

    /// <summary>
    /// In the rows with Tool.Call and Tool.Catch, the error crosses several host frames before it
    /// is caught, and n = 5 shows that the script around the catch continues. The two recursive
    /// rows have no end condition. Their '1 +' prevents a tail call, so the stack really grows
    /// until it overflows, once through method calls and callbacks and once through property reads
    /// inside a coroutine. Extra parentheses around pcall and coroutine.resume cut the results to
    /// the first, because the text of the overflow is not under test.
    /// </summary>
    [Theory]
    [InlineData("return pcall(function() game.Unit.New():Fail('boom') end)", "false test:1: boom")]
    [InlineData(
        "local ok, e Tool.Call(function() ok, e = pcall(Tool.Call, function() game.Unit.New():Fail('deep') end) end) return ok, e",
        "false test:1: deep"
    )]
    [InlineData(
        "local ok, e, n Tool.Call(function() ok, e = Tool.Catch(function() Tool.Call(function() game.Unit.New():Fail('deep') end) end) n = 5 end) return ok, e, n",
        "false test:1: deep 5"
    )]
    [InlineData(
        "local u = game.Unit.New() local function r(n) u:SetPos(u:GetPos()) Tool.Call(function() end) return 1 + r(n + 1) end return (pcall(r, 1))",
        "false"
    )]
    [InlineData(
        "local u = game.Unit.New() local function r(a, b, c) local v = u.position return 1 + r(a, b, c) end return (coroutine.resume(coroutine.create(r)))",
        "false"
    )]
    public void CanBeCaughtAtEveryLevel(string code, string expected) => Assert.Equal(expected, Do(code));

    [Fact]
    public void KeepTheirCauseAndTrace()
    {
        // The exception passes two host calls on its way out, so the original one may lie several
        // levels down. GetBaseException follows the inner exceptions to the end, where the type
        // thrown by Fail must still be found.
        var e = Fails("Tool.Call(function() Tool.Call(function() game.Unit.New():Fail('deep') end) end)");
        Assert.IsType<InvalidOperationException>(e.GetBaseException());
        // Text is checked here in place of Message because it has to carry the Lua traceback, with
        // the name of the function that raised the error.
        Assert.Contains("in function 'inner'", Fails("local function inner() error('x') end inner()").Text);
    }

    /// <summary>
    /// A coroutine has its own Lua stack, so host calls have to work on the stack of the coroutine
    /// that made them. In the first row pcall calls Fail directly, not a line of the chunk, so the
    /// text has no position before 'boom'. A yield cannot pass a host frame: the third row expects
    /// Lua's own error for it. The last row is allowed, because c2 is created, resumed and
    /// suspended entirely within one host call, and the outer coroutine yields only after that call
    /// has returned.
    /// </summary>
    [Theory]
    [InlineData(
        "local co = coroutine.create(function() local ok, e = pcall(game.Unit.New().Fail, game.Unit.New(), 'boom') coroutine.yield(e) end) local _, r = coroutine.resume(co) return r, coroutine.status(co)",
        "boom suspended"
    )]
    [InlineData(
        "local co = coroutine.create(function() Tool.Call(function() game.Unit.New():Fail('boom') end) end) local ok, e = coroutine.resume(co) return ok, e, coroutine.status(co)",
        "false test:1: boom dead"
    )]
    [InlineData(
        "local co = coroutine.create(function() Tool.Call(function() coroutine.yield(1) end) end) return coroutine.resume(co)",
        "false test:1: attempt to yield across C-call boundary"
    )]
    [InlineData(
        "local co = coroutine.wrap(function() Tool.Call(function() local c2 = coroutine.wrap(function() Tool.Call(function() end) coroutine.yield('ok') end) r = c2() end) coroutine.yield(r) end) return co()",
        "ok"
    )]
    public void WorkInsideCoroutines(string code, string expected) => Assert.Equal(expected, Do(code));

    /// <summary>Runs loops that the script library compiles, around host calls that fail, call back and yield.</summary>
    [Fact]
    public void DoNotDisturbCompiledLoops() =>
        Assert.Equal(
            "120000 17142 40000",
            Do(
                """
                local u, ok, bad, y = game.Unit.New(), 0, 0, 0
                local co = coroutine.wrap(function() for i = 1, 120000 do
                  local good = pcall(function() if i % 7 == 0 then u:Fail('x') end u:MoveTo(i, 1, 1) Tool.Call(function() ok = ok + 1 end) end)
                  if not good then bad = bad + 1 ok = ok + 1 elseif u.sum ~= i + 2 then error('sum') end
                  if i % 3 == 0 then coroutine.yield(i) end end return 'end' end)
                while true do local v = co() if v == 'end' then break end if v ~= (y + 1) * 3 then error('yield') end y = y + 1 end
                return ok, bad, y
                """
            )
        );
}
