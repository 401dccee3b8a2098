using Engine;
using Scripting;
using Xunit;

namespace Client.Tests.Script;

public class LuaManagerTests : ScriptTest
{
    [Fact]
    public void FunctionsAreCalledByTheirDottedName()
    {
        Do(
            "got = {} M = { f = function(...) got = { n = select('#', ...), ... } end, three = function() return 1, 'b', nil end, none = function() end, one = function(t) return t or 7 end }"
        );
        Do("Child = setmetatable({}, { __index = M })");
        lua.CallFunVoid("M.f", 1, "b", null, true, 5, 6, 7, 8, 9f);
        Assert.Equal("9 1 b nil true 9", Do("return got.n, got[1], got[2], got[3], got[4], got[9]"));
        lua.CallFunVoid("M.f", new object?[10]); // too many: no call
        lua.CallFunVoid("Child.f", 1); // inherited, not its own
        lua.CallFunVoid("No.such", 1);
        Assert.Equal("9", Do("return got.n"));
        lua.CallFunVoid("M.f", null);
        Assert.Equal("0", Do("return got.n"));

        Assert.Equal([1.0, "b", null], lua.CallFunction("M.three")!);
        Assert.Null(lua.CallFunction("M.none"));
        Assert.Null(lua.CallFunction("M.missing"));
        Assert.Equal((7, 7f, "x"), (lua.CallFunR1<int>("M.one"), lua.CallFunR1<float>("M.one"), lua.CallFunR1<object>("M.one", "x")));
        Assert.Empty(ErrorTexts);
    }

    [Fact]
    public void FailuresAreLoggedOnceOrReachTheCaller()
    {
        ExpectError("call method error:");
        Do("function bad() error('oops') end function text() return 'x' end function endless() LuaMessenger.Broadcast('again') end");
        Messenger.AddListener("again", () => lua.CallFunVoid("endless"));
        lua.CallFunVoid("bad");
        Assert.Equal(0, lua.CallFunR1<int>("bad"));
        Assert.Equal(0, lua.CallFunR1<int>("text"));
        lua.CallFunVoid("endless");
        Assert.Equal(4, ErrorTexts.Count);
        Assert.All(ErrorTexts, e => Assert.StartsWith("call method error:", e));
        Assert.Contains("test:1: in function", ErrorTexts[0]);
        Assert.Throws<LuaException>(() => lua.CallFunction("bad"));
        Assert.Throws<LuaException>(() => lua.Require("no/such"));
    }

    [Theory]
    [InlineData("pb", "encode")]
    [InlineData("protobuf_c", "decode")]
    [InlineData("lpeg", "match")]
    [InlineData("cjson", "decode")]
    [InlineData("cjson.safe", "decode")]
    [InlineData("bit", "band")]
    [InlineData("socket.core", "tcp")]
    [InlineData("mime.core", "b64")]
    [InlineData("lsqlite3", "open")]
    public void NativeModulesAreThere(string module, string function) =>
        Assert.Equal("function", Do($"return type(require('{module}').{function})"));

    [Fact]
    public void BeatsRunWithTheFramesUntilTheHostCloses()
    {
        Do("n = 0 UpdateBeat:Add(function(dt) n = n + dt end) StartTask(function() Wait.Seconds(0.5) done = Time.time end)");
        for (int i = 0; i < 4; i++)
            World.Step(0.25f);
        Assert.Equal("1 true", Do("return n, done ~= nil"));

        // a script that restarts the game closes the host it runs in
        Messenger.AddListener("restart", lua.Close);
        Do("LuaMessenger.Broadcast('restart') after = 1");
        Assert.Null(LuaManager.Instance);
        World.Step(0.25f);
        lua = Start();
        Assert.Same(lua, LuaManager.Instance);
        Assert.Equal("nil 4", Do("return n, require('bit').bor(4, 0)"));
    }

    [Fact]
    public void BattleMessagesAreObjectsForScripts()
    {
        Do("m = stSkillActionUserCmd.New() m.cmdVal = 7 m.skillid = 5 m.realTargets:Add(11) m.realTargets:Add(12)");
        using var table = (LuaTableRef)lua.GetObject("_G")!;
        var message = table.Get<ProtoCmd.stSkillActionUserCmd>("m")!;
        Assert.Equal((7u, 5u, 12u), (message.cmdVal, message.skillid, message.realTargets[1]));
        Assert.Contains("no member 'supUnitId'", Assert.Throws<LuaException>(() => Do("return m.supUnitId")).Message);
    }

    /// <summary>All classes are open; engine objects keep their identity and their death is seen.</summary>
    [Fact]
    public void EngineObjectsCross()
    {
        Do("go = GameObject.New('made') go.Transform.LocalPosition = Vector3.New(1, 2, 3) shade = Color.New(1, 0.5, 0)");
        var go = GameObject.Find("made")!;
        Assert.Equal(new(1, 2, 3), go.Transform.LocalPosition);
        Assert.Equal("true false 1", Do("return GameObject.Find('made') == go, IsNull(go), shade.a"));
        EngineObject.DestroyImmediate(go);
        Assert.Equal("true true", Do("return IsNull(go), EngineObject.op_Equality(go, nil)"));
        Assert.Contains("GameObject is destroyed", Assert.Throws<LuaException>(() => Do("return go.Name")).Message);
    }
}
