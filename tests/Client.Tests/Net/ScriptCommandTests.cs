/*
 * Checks the border between C# and the Lua scripts: how received and replayed commands reach
 * script handlers, and what scripts may create and send. The constructor starts a LuaManager and
 * defines script handlers that append each call to the Lua table got. A test feeds a processor or
 * runs Lua through Do, then takes the log with Got and compares it as one string.
 */
using CommonLib.zlib;
using Engine;
using ProtoCmd;
using Xunit;

/// <summary>What scripts see of received and replayed commands.</summary>
public class ScriptCommandTests : GameTest
{
    readonly LuaManager lua;

    public ScriptCommandTests()
    {
        lua = new GameObject("gameroot").AddComponent<LuaManager>();
        // Command entries read category/number:, then the body's size and the length argument
        // without a gap, so 7/21:33 means 3 and 3.
        Do(
            """
            got = {}
            CmdHandler = { OnRecvCmd = function(cmd, param, body, length) got[#got + 1] = cmd .. "/" .. param .. ":" .. #body .. length end }
            BattleFightUserCmdProcessor = { SetVideo = function(id) got[#got + 1] = "video " .. tostring(id) end }
            F2ReplayData = { SetDecomData = function(text, id) got[#got + 1] = text .. tostring(id) end }
            """
        );
    }

    /// <summary>
    /// Joins the script's results with spaces; a script without results gives an empty string.
    /// </summary>
    string Do(string code) => string.Join(' ', lua.luaState!.Run(code, "=test") ?? []);

    /// <summary>
    /// Empties the log as it reads it, so each check sees only the calls since the one before.
    /// </summary>
    string Got()
    {
        string got = Do("return table.concat(got, ' ')");
        Do("got = {}");
        return got;
    }

    [Fact]
    public void Videos_are_replayed_whole_and_again()
    {
        ExpectError("no fond lastdata", "zlib uncompress error:", "The battle record cannot be inflated");
        var tips = new List<string>();
        PlayerNotices.ShowTip = tips.Add;
        var processor = new BattleFightUserCmdProcessor();
        // Each record is a two-byte length, low byte first, then category, number and body: 7/20
        // with no body, then 7/21 with the three bytes 1, 2, 3.
        byte[] records = ZlibUtil.Compress([0, 0, 7, 20, 3, 0, 7, 21, 1, 2, 3])!;
        bool Part(ulong id, uint part, byte[] data) =>
            processor.process(
                new stVideoResponsData
                {
                    videoID = id,
                    part = part,
                    total = 2,
                    data = data,
                }
            );

        // With no video received yet, the request shows a tip and calls no script.
        Messenger.Broadcast("GET_LAST_VIDEO_BATTLE");
        Assert.Equal(("", 1), (Got(), tips.Count));
        // The compressed bytes are cut in two; SetVideo is called for each part, but the records
        // come only once both are there.
        Part(5, 0, records[..4]);
        Part(5, 1, records[4..]);
        Assert.Equal("video 5 video 5 7/20:00 7/21:33", Got());

        Part(6, 0, records[..4]);
        // Video 6 is still incomplete, so the last whole one, 5, is replayed, and doing so must
        // not disturb the parts already gathered for 6.
        Messenger.Broadcast("GET_LAST_VIDEO_BATTLE");
        Assert.Equal("video 6 video 5 7/20:00 7/21:33", Got());
        Part(6, 1, records[4..]);
        Assert.Equal(("video 6 7/20:00 7/21:33", 1), (Got(), tips.Count));

        // These bytes cannot be inflated, so the video fails with a second tip.
        Assert.False(Part(7, 0, []) && Part(7, 1, [1, 2, 3]));
        Assert.Equal(2, tips.Count);
        // For this type the data is inflated at once as text for SetDecomData, although it is part
        // 3 of 9, and SetVideo is not called.
        processor.process(
            new stVideoResponsData
            {
                videoID = 8,
                videoType = 12,
                part = 3,
                total = 9,
                data = ZlibUtil.Compress("城"u8.ToArray()),
            }
        );
        Assert.Equal("video 7 video 7 城8", Got());
    }

    [Fact]
    public void Records_that_fail_in_the_scripts_cost_one_line_a_video_and_the_others_arrive()
    {
        ExpectError("no such record");
        Do("function CmdHandler.OnRecvCmd(cmd, param) assert(param ~= 9, 'no such record') got[#got + 1] = param end");
        var processor = new BattleFightUserCmdProcessor();
        // Four records without bodies, numbered 9, 20, 9 and 21. Both records 9 fail in the
        // script, yet each video adds one error and 20 and 21 still arrive.
        byte[] records = ZlibUtil.Compress([0, 0, 7, 9, 0, 0, 7, 20, 0, 0, 7, 9, 0, 0, 7, 21])!;
        for (int videos = 1; videos <= 2; videos++)
        {
            processor.process(new stVideoResponsData { total = 1, data = records });
            Assert.Equal(("video 0 20 21", videos), (Got(), Errors.Count));
        }
    }

    [Fact]
    public void A_command_that_a_script_sends_goes_the_way_that_stamps_it()
    {
        var sent = new List<BaseCmd>();
        Messenger.AddListener<BaseCmd>("server.send.cmd", sent.Add);
        // The zero byte in the text checks that the body is passed by length and not cut at the
        // zero.
        Do("local cmd = ByteCmd.New() cmd.cmdVal, cmd.paramVal = 7, 20 cmd:WriteBuffer('a\\0b') LuaUtil.SendCmd(cmd)");
        var cmd = Assert.IsType<ByteCmd>(Assert.Single(sent));
        Assert.Equal("7/20", $"{cmd.cmdVal}/{cmd.paramVal}");
        Assert.Equal("a\0b"u8.ToArray(), cmd.data);
    }

    /// <summary>Each buffer holds 64 KB, of which the scripts' collector sees a few bytes.</summary>
    [Fact]
    public void Buffers_that_a_script_has_dropped_do_not_pile_up()
    {
        int most = 0;
        for (int i = 0; i < 100; i++)
        {
            Do("for i = 1, 50 do ByteArray.New(false):write(i) end");
            // Keeps the highest count, since a later collection could hide a pile. 5000 buffers
            // are made in all, so the limit of 1000 shows that dropped ones are released along the
            // way.
            most = Math.Max(most, lua.luaState!.ObjectCount);
        }
        Assert.InRange(most, 1, 1000);
    }

    [Fact]
    public void Scripts_make_the_messages_that_are_open_to_them()
    {
        // The final 1 means that reading skillEffect raised an error: pcall gave false. A readable
        // field would give 0, which counts as true in Lua.
        Assert.Equal(
            "7 9 5 3 1",
            Do(
                """
                local cmd = stSkillActionUserCmd.New()
                cmd.unitid = 5
                cmd.destPos = t_Pos.New()
                cmd.destPos.x = 3
                return stSkillActionUserCmd.TYPE, cmd.paramVal, cmd.unitid, cmd.destPos.x, pcall(function() return cmd.skillEffect end) and 0 or 1
                """
            )
        );
    }
}
