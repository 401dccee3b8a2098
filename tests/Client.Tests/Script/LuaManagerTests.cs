/*
 * Drives the Lua host from both sides: host code calls script functions by dotted name, and script
 * chunks run through Do reach engine objects, services, timers and messages. Do gives the returned
 * values as one text joined by spaces, which the assertions compare. Globals set by one chunk stay
 * in the state behind lua, so later chunks of a test build on earlier ones until the host is
 * closed and started anew.
 */
using Engine;
using Scripting;
using Xunit;

namespace Client.Tests.Script;

public class LuaManagerTests : ScriptTest
{
    [Fact]
    public void FunctionsAreCalledByTheirDottedName()
    {
        // The count is recorded apart from the values, since select('#', ...) also counts nils,
        // which the length of a table can miss.
        Do(
            "got = {} M = { f = function(...) got = { n = select('#', ...), ... } end, three = function() return 1, 'b', nil end, none = function() end, one = function(t) return t or 7 end }"
        );
        Do("Child = setmetatable({}, { __index = M })");
        lua.CallFunVoid("M.f", 1, "b", null, true, 5, 6, 7, 8, 9f);
        Assert.Equal("9 1 b nil true 9", Do("return got.n, got[1], got[2], got[3], got[4], got[9]"));
        ExpectError("M.f was not called");
        lua.CallFunVoid("M.f", new object?[10]); // too many arguments: no call
        lua.CallFunVoid("Child.f", 1); // an inherited function is not called
        lua.CallFunVoid("No.such", 1);
        Assert.Equal("9", Do("return got.n"));
        // A bare null is taken as the whole params array, so the function does run, with no
        // arguments, and got.n becomes 0.
        lua.CallFunVoid("M.f", null);
        Assert.Equal("0", Do("return got.n"));

        // A nil at the end is kept as a third result, while a function without results gives null,
        // just like a missing one.
        Assert.Equal([1.0, "b", null], lua.CallFunction("M.three")!);
        Assert.Null(lua.CallFunction("M.none"));
        Assert.Null(lua.CallFunction("M.missing"));
        // Without an argument t is nil and the answer is 7, converted to the type asked for; with
        // one, that argument comes back.
        Assert.Equal((7, 7f, "x"), (lua.CallFunR1<int>("M.one"), lua.CallFunR1<float>("M.one"), lua.CallFunR1<object>("M.one", "x")));
    }

    [Fact]
    public void FailuresAreLoggedOnceOrReachTheCaller()
    {
        ExpectError("call method error:");
        Do("function bad() error('oops') end function text() return 'x' end function endless() LuaMessenger.Broadcast('again') end");
        // Closes the circle: endless broadcasts 'again', this listener calls endless, and so on
        // until the nesting is cut.
        Messenger.AddListener("again", () => lua.CallFunVoid("endless"));
        lua.CallFunVoid("bad");
        Assert.Equal(0, lua.CallFunR1<int>("bad"));
        Assert.Equal(0, lua.CallFunR1<int>("text"));
        lua.CallFunVoid("endless");
        // One line each for the two calls of bad, for the text that is no int, and for the whole
        // endless chain, whose levels must not log one by one.
        Assert.Equal(4, ErrorTexts.Count);
        Assert.All(ErrorTexts, e => Assert.StartsWith("call method error:", e));
        Assert.Contains("test:1: in function", ErrorTexts[0]);
        Assert.Throws<LuaException>(() => lua.CallFunction("bad"));
        Assert.Throws<LuaException>(() => lua.Require("no/such"));
    }

    [Fact]
    public void A_fault_in_a_module_that_a_call_loads_is_an_error_and_a_missing_function_is_none()
    {
        ExpectError("call method error:");
        lua.luaState!.ReadModule = name => name == "Broken" ? "local t = nil\nt.x = 1"u8.ToArray() : null;
        LuaUtil.showlog(0);
        // Reading an unknown global loads the module of that name. Clearing package.loaded first
        // makes require run again in each round, so the fault in Broken's second line is met three
        // times.
        Do("setmetatable(_G, { __index = function(_, name) package.loaded[name] = nil require(name) return rawget(_G, name) end })");
        for (int i = 0; i < 3; i++)
        {
            lua.CallFunVoid("Broken.Open");
            lua.CallFunVoid("Missing.Open");
        }
        LuaUtil.showlog(1);
        // Three rounds leave one line: the repeated fault is reported once, and Missing.Open adds
        // no error.
        Assert.Contains("Broken.lua:2:", Assert.Single(ErrorTexts));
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
        // Four steps of 0.25 add up to n = 1, and the task gets past its wait of 0.5 seconds on
        // the way.
        Do("n = 0 UpdateBeat:Add(function(dt) n = n + dt end) StartTask(function() Wait.Seconds(0.5) done = Time.time end)");
        for (int i = 0; i < 4; i++)
            World.Step(0.25f);
        Assert.Equal("1 true", Do("return n, done ~= nil"));

        // a script that restarts the game closes the host it runs in
        Messenger.AddListener("restart", lua.Close);
        // The host is closed from inside its own running chunk, which must still return to Do; the
        // step below must then cope with a closed host.
        Do("LuaMessenger.Broadcast('restart') after = 1");
        Assert.Null(LuaManager.Instance);
        World.Step(0.25f);
        lua = Start();
        Assert.Same(lua, LuaManager.Instance);
        // n is nil because the new host has a fresh state, in which native modules can be loaded
        // again.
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

    /// <summary>
    /// HasKey is false in the first case because LuaUtil puts a prefix before its keys and Prefs
    /// does not: the two look at different entries.
    /// </summary>
    [Theory]
    [InlineData("Prefs.SetInt('systemMusic', 30) return Prefs.GetInt('systemMusic'), LuaUtil.HasKey('systemMusic')", "30 false")]
    [InlineData("Time.Scale = 0.5 return Time.Scale, Time.UnscaledNow, Time.time", "0.5 0 0")]
    [InlineData("return Screen.Height, Input.MousePosition.x, Input.KeyHeld(Key.Escape), #Input.Touches", "720 0 false 0")]
    [InlineData("image.Type = ImageType.Filled return image.Type == ImageType.Filled, TextAlignment.MiddleCenter", "true 4")]
    [InlineData(
        "return child:GetComponent(Graphic) == image, child:GetComponent('Graphic') == image, child:GetComponent('Nothing')",
        "true true nil"
    )]
    [InlineData("return image:GetComponent(RectTransform) == child.Transform, LuaUtil.GetOrCreate(child, Graphic) == image", "true true")]
    [InlineData("return top.Transform:GetComponentInChildren(Graphic) == image, #image:GetComponentsInParent('RectTransform')", "true 2")]
    [InlineData("child:SetActive(false) return #top:GetComponentsInChildren(Image), #top:GetComponentsInChildren(Image, true)", "0 1")]
    [InlineData("return LuaUtil.GetOrCreate(child, 'MTweenAlpha').Name", "child")] // a class that is not open to scripts
    // the transform of a plain object becomes a rectangle, also for a script that has it already
    [InlineData(
        "local go = LuaUtil.NewGameObject() local t = go.Transform LuaUtil.AddComponent(go, 'Image').Rect:Stretch() return t == go.Rect, t.AnchorMax.x",
        "true 1"
    )]
    [InlineData("local go = LuaUtil.NewGameObject() return go:AddComponent(RectTransform) == go.Transform, go.Rect ~= nil", "true true")]
    [InlineData("return IntPoint.New(-3, 7):ToString(), GameConfig.EQuestStatus.eQuestStatus_End", "-3,7 4")]
    [InlineData(
        "return CustomConfig.GetValue_string({ url = 'a/b' }, 'url'), CustomConfig.TryGetValue_bool_01({ on = 1 }, 'on')",
        "a/b true true"
    )]
    [InlineData("return CustomConfig.LoadChannelIdConfig({})", "nil")]
    [InlineData("local d = child:AddComponent(DragListener) d.dragcb = DragCallBack.New(function() n = 1 end) d:OnDrag(nil) return n", "1")]
    public void ScriptsReachServicesComponentsAndSettings(string code, string expected)
    {
        Do("top = GameObject.NewElement('top') child = GameObject.NewElement('child', top.Transform) image = child:AddComponent(Image)");
        Assert.Equal(expected, Do(code));
    }

    [Fact]
    public void ScriptTimersCarryTheirArgumentsAndAreKeyedByTheirFunction()
    {
        ExpectError("do action error2:test:2: oops,stack:\nstack traceback:");
        // Sixty days are 5,184,000,000 ms, more than 32 bits hold, so an overflow could make that
        // timer fire early. A delay of -5 is due at once, and the failing timer must not hold up
        // the others.
        Do(
            """
            calls = {}
            TimerManager2.AddTimer(0, 0, function() error('oops') end)
            TimerManager2.AddTimer(60 * 86400 * 1000, 0, function() calls[#calls + 1] = 'in two months' end)
            TimerManager2.DelTimer(nil)
            local function note(...) calls[#calls + 1] = table.concat({ ... }, '-') end
            local function cancelled() note('cancelled') end
            TimerManager2.AddTimer(60000, 0, note)
            TimerManager2.AddTimer(-5, 0, note, 'a', 2, 'c')
            TimerManager2.AddTimer(0, 0, cancelled, 1)
            TimerManager2.DelTimer(cancelled)
            TimerManager2.CallNextFrame(note, 'next')
            """
        );
        // Timers may be registered before there is a runner; the ones above wait for this one.
        new GameObject().AddComponent<Timer2Runner>();
        StepUntil(() => Do("return #calls") == "2");
        Assert.Equal("a-2-c next", Do("table.sort(calls) return unpack(calls)"));
    }

    /// <summary>An engine object keeps its identity in scripts, and scripts see when it has been destroyed.</summary>
    [Fact]
    public void EngineObjectsCross()
    {
        Do("go = GameObject.New('made') go.Transform.LocalPosition = Vector3.New(1, 2, 3) shade = Color.New(1, 0.5, 0)");
        var go = GameObject.Find("made")!;
        Assert.Equal(new(1, 2, 3), go.Transform.LocalPosition);
        Assert.Equal("true false 1", Do("return GameObject.Find('made') == go, IsNull(go), shade.a"));
        EngineObject.DestroyImmediate(go);
        // The script's reference outlives the engine object: it counts as null in both tests, and
        // reading a member raises an error.
        Assert.Equal("true true", Do("return IsNull(go), EngineObject.op_Equality(go, nil)"));
        Assert.Contains("GameObject is destroyed", Assert.Throws<LuaException>(() => Do("return go.Name")).Message);
    }
}
