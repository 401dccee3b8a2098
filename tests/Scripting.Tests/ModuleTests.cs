/*
 * Runs Lua code in the inherited host and compares what comes back, as text through Do or as an
 * exception. One test serves script modules from a reader, one opens native libraries, and one
 * drives the beats by hand with chosen times. The scripts leave traces in globals such as count,
 * beats and log, which a later Do reads back.
 */
namespace Scripting.Tests;

/// <summary>Script modules and native modules, and what the host runs by itself each frame.</summary>
public class ModuleTests : HostTest
{
    [Fact]
    public void ModulesComeFromTheReaderOnceForEachName()
    {
        var asked = new List<string>();
        host.ReadModule = name =>
        {
            asked.Add(name);
            // Null tells the host that there is no such script. The compiled case brings bytecode
            // over as two hex digits for each byte, so that raw bytes need not pass as text.
            return name switch
            {
                "a/b" => "count = (count or 0) + 1 return { v = 7 }"u8.ToArray(),
                "bad" => "x = = 1"u8.ToArray(),
                "compiled" => Convert.FromHexString(
                    (string)
                        host.Run(
                            "local t = {} for c in string.dump(loadstring('done = 3')):gmatch('.') do t[#t + 1] = string.format('%02x', c:byte()) end return table.concat(t)"
                        )![0]!
                ),
                _ => null,
            };
        };
        host.Require("a.b");
        host.Require("a.b");
        host.Require("compiled");
        // The count stays 1 because the later requires reuse the loaded module; 7 comes from the
        // table it returned, and 3 from running the bytecode.
        Assert.Equal("1 7 3", Do("return count, require('a.b').v, done"));
        Assert.Contains("bad.lua:1: unexpected symbol", Assert.Throws<LuaException>(() => host.Require("bad")).Message);
        string missing = Assert.Throws<LuaException>(() => host.Require("no.such")).Message;
        Assert.Contains("no script 'no/such'", missing);
        Assert.DoesNotContain("no file", missing); // nothing else on this computer was looked at
        Assert.Equal(["a/b", "compiled", "bad", "no/such"], asked);
    }

    [Fact]
    public void NativeModulesOpen()
    {
        host.OpenNative("lpeg", "liblua5.1-lpeg.so.2", "luaopen_lpeg");
        host.OpenNative("cjson", "liblua5.1-cjson.so.0", "luaopen_cjson");
        host.OpenNative("socket.core", "liblua5.1-socket.so.2", "luaopen_socket_core", atOnce: false);
        // The match gives the position after the matched text: 'abc' covers 1 to 3, hence 4.
        Assert.Equal(
            "4 5 function",
            Do(
                "return require('lpeg').match(require('lpeg').P('abc'), 'abcd'), require('cjson').decode('{\"a\":5}').a, type(require('socket.core').tcp)"
            )
        );
    }

    [Fact]
    public void BeatsAndTasksRunInOrderAndFailAlone()
    {
        var failures = new List<string>();
        host.Failed = e => failures.Add(e.Message);
        Do(
            """
            log = {}
            local function say(t) log[#log + 1] = t end
            UpdateBeat:Add(function(dt) say('u' .. dt) end)
            local once once = function() say('once') UpdateBeat:Remove(once) end
            UpdateBeat:Add(once)
            UpdateBeat:Add(function(dt) beats = (beats or 0) + 1 error('beat fails: ' .. beats) end)
            UpdateBeat:Add(function(self) say(self.name) end, { name = 'o' })
            LateUpdateBeat:Add(function() say('late') end)
            StartTask(function(a) say(a) Wait.Seconds(1) say('after') Wait.FixedStep() say('fixed') Wait.EndOfFrame() say('end') Wait.Frame() error('task fails') end, 'start')
            stopped = StartTask(function() Wait.Frame() say('never') end)
            StopTask(stopped)
            StopTask(nil)
            local own own = StartTask(function() Wait.Frame() StopTask(own) say('own') Wait.Frame() say('never') end)
            """
        );
        void Frame(double time)
        {
            host.Beat(LuaBeat.Fixed, time, 0.02);
            host.Beat(LuaBeat.Update, time, 0.5);
            host.Beat(LuaBeat.Late, time, 0.5);
        }
        // Wait.Seconds(1) starts before the first beat, so it ends in the frame at time 1, after
        // the update handlers. The task goes on in the fixed beat at 1.5, again after that frame's
        // late beat, and fails at 2. In "u0.5" the number is the step, not the time.
        Frame(0.5);
        Frame(1);
        Frame(1.5);
        Frame(2);
        Assert.Equal("start u0.5 once o own late u0.5 o after late fixed u0.5 o late end u0.5 o late", Do("return table.concat(log, ' ')"));
        Assert.Equal("4", Do("return beats"));
        // The failing handler runs in all four frames, with a new number in its message each time,
        // yet is reported once.
        Assert.Single(failures, f => f.Contains("beat fails"));
        Assert.Single(failures, f => f.Contains("task fails"));
        Assert.Equal(2, failures.Count);
        Assert.Contains("only a task can wait", Fails("Wait.Frame()").Message);
    }
}
