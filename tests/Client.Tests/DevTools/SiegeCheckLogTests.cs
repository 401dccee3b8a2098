/*
 * Checks how failed battle checks in a recorded stream become readable log lines, and that a
 * malformed stream cannot flood the log. Each test packs commands into parts, and Blocks feeds
 * them to one processor and collects the lines it logs. Errors are counted through GameTest.
 */
using Common;
using ProtoCmd;
using SampleServer;
using Xunit;

namespace Client.Tests.DevTools;

public class SiegeCheckLogTests : GameTest
{
    readonly BattleCopyCmdProcessor streams = new();

    /// <summary>
    /// The two numbers form one mask, in which low holds bits 0 to 31 and high starts at 32. So 6
    /// gives the codes 1 and 2, and high 1 gives 32. Bit 0 has no text, nor has any bit above 46.
    /// </summary>
    [Theory]
    [InlineData(0, 6, "1|攻击者攻击状态检查未通过,2|攻击者攻击CD中]")]
    [InlineData(1, 0, "[32|阵法定义未找到]")]
    [InlineData(0, 1, "errorcode:[]")]
    [InlineData(uint.MaxValue, uint.MaxValue, "45|移动目标未找到,46|没有找到可攻击建筑]")]
    public void A_mask_becomes_a_line_in_both_logs(uint high, uint low, string end)
    {
        ExpectError("process2 cmd error:");
        // Only the last action has the four parameters needed, with the mask in the third and
        // fourth. The others must not yield a line.
        byte[] data = Records.InParts([
            new stBattleInstantOverUserCmd(),
            new stBattle2ActionUserCmd { @params = { 1 } },
            new stBattle2ActionUserCmd { actionTime = 70, @params = { 9, 9, high, low } },
        ])[0];
        string line = Blocks([new() { total = 1, data = data }]).Single().Single();
        Assert.StartsWith($"actionTime[70] code:[{high},{low}]errorcode:[", line);
        Assert.EndsWith(end, line);

        LoggerHelper.ReleaseF2Log();
        LogWriter.Flush();
        Assert.Contains(line, File.ReadAllText(Directory.GetFiles(Folder, "f2Log_*", SearchOption.AllDirectories).Single()));
    }

    /// <summary>
    /// A block holds 200 lines. If the last one is exactly full, an empty block still follows.
    /// </summary>
    [Theory]
    [InlineData(450, new[] { 200, 200, 50 })]
    [InlineData(200, new[] { 200, 0 })]
    public void Lines_come_in_blocks(uint actions, int[] lines) =>
        Assert.Equal(lines, Blocks(Records.FailedChecks(actions)).Select(block => block.Length));

    [Theory]
    [InlineData(BattleRecords.MostRecords + 1, 4, "allowed are")]
    [InlineData(1000, 1, "process2 cmd error:")]
    public void An_absurd_stream_costs_one_line(int actions, int parameters, string line)
    {
        ExpectError(line);
        var action = new stBattle2ActionUserCmd();
        action.@params.AddRange(new uint[parameters]);
        byte[] data = Records.InParts(Enumerable.Repeat(action, actions)).Single();
        // The same stream is sent twice to one processor, and each pass may add just one error,
        // however many actions it holds.
        for (int streams = 1; streams <= 2; streams++)
        {
            Assert.Empty(Blocks([new() { total = 1, data = data }]).SelectMany(block => block));
            Assert.Equal(streams, Errors.Count);
        }
    }

    List<string[]> Blocks(IEnumerable<stBattle2VerifyDebugInfoUserCmd> parts)
    {
        var blocks = new List<string[]>();
        void Keep(string text, LogLevel level)
        {
            // Splitting leaves the heading in front and an empty piece behind the last line break;
            // the range cuts off both, so a block without lines gives an empty array.
            if (text.Contains("F2RecordLog \r\n"))
                blocks.Add(text.Split("\r\n")[1..^1]);
        }
        // The base class lets only failures through, and these blocks would not be heard without
        // the debug level.
        LoggerHelper.CurrentLogLevels |= LogLevel.DEBUG;
        LoggerHelper.OnLog += Keep;
        foreach (var part in parts)
            streams.process(part);
        LoggerHelper.OnLog -= Keep;
        return blocks;
    }
}
