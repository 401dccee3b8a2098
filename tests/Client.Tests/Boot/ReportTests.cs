/*
 * Tests how ReportBIToolsUtil sends its records as HTTP POST requests. A FileServer on this
 * computer takes them and keeps path and body in Posted, from where the tests read them back. One
 * test goes through the background sender and steps frames until the records have arrived; others
 * call the posting methods directly or through Lua and look at the result, the exception or the
 * log.
 */
using System.Collections.Concurrent;
using System.Text;
using CommonLib.zlib;
using Engine;
using Xunit;

public sealed class ReportTests : GameTest
{
    /// <summary>
    /// No files are added to it, so a POST is first recorded in Posted and then answered with "404
    /// Not Found".
    /// </summary>
    readonly FileServer server = new();

    public override void Dispose()
    {
        // The address is static and would otherwise lead later tests to a server that has stopped.
        GameConfig.biReportUrl = null;
        server.Dispose();
        base.Dispose();
    }

    [Fact]
    public void Records_are_posted_in_order_to_the_address_of_their_kind()
    {
        ReportBIToolsUtil.StartPostReportData();
        GameConfig.biReportUrl = server.Address;
        // Ids and numbers are paired by position, which gives "101,5;102,1" in the body.
        var rewards = new BiReward { rewardids = [101, 102], rewardnums = [5, 1] };
        ReportBIToolsUtil.onReportChallengeBiStartCounter("a&b=100%+", "2", "t", rewards, 1);
        ReportBIToolsUtil.onReportChallengeBiStartCounter("second", "2", "t", null, 0);
        // A record with an empty address must not keep the one behind it from being sent.
        ReportBIToolsUtil.otherreportData("", "&nowhere=1");
        ReportBIToolsUtil.otherreportData(server.Address + "/own.php", "&own=1");
        StepUntil(() => server.Posted.Count(post => post.path is "own.php" or "report_tz.php") == 3);
        // A lookup keeps the order of arrival within each path, so the indexes below check the
        // order of sending too.
        var posted = server.Posted.ToLookup(post => post.path, post => Encoding.UTF8.GetString(post.body));
        Assert.Equal("&own=1", Assert.Single(posted["own.php"]));
        string[] challenges = [.. posted["report_tz.php"]];
        // The characters &, % and + are escaped because they would break up or alter the form
        // fields; the equals sign stays as it is.
        Assert.Contains("&kingdom=a%26b=100%25%2B&phylum=2&", challenges[0]);
        Assert.Contains("&reward=101,5;102,1&type=t&shouci=1&", challenges[0]);
        Assert.Contains("&kingdom=second&", challenges[1]);
        Assert.Contains("&reward=&type=t&", challenges[1]);
    }

    [Fact]
    public void A_record_without_text_is_refused_where_it_is_made()
    {
        ReportBIToolsUtil.StartPostReportData();
        var lua = new GameObject("gameroot").AddComponent<LuaManager>();
        foreach (
            string call in new[] { "combatPostReportData(nil)", "uiPostReportData(nil)", "otherreportData('http://127.0.0.1:9', nil)" }
        )
        {
            // The leading "=" makes Lua use the chunk name as it stands, so the message begins its
            // position with "test:1:", the line of the calling script.
            var refused = Assert.Throws<Scripting.LuaException>(() => lua.luaState!.Run("ReportBIToolsUtil." + call, "=test"));
            Assert.Matches(@"test:1: .*argument \d is nil", refused.Message);
        }
    }

    [Fact]
    public void A_failed_post_leaves_its_reason_in_the_log()
    {
        // The test counts on nothing listening at this port, so that the connection is refused at
        // once.
        const string Nobody = "http://127.0.0.1:1/x";
        var lines = new ConcurrentQueue<string>();
        LoggerHelper.CurrentLogLevels = LoggerHelper.AllLevels;
        LoggerHelper.testDebugLog = (line, _) => lines.Enqueue(line);
        try
        {
            Assert.Equal("", ReportBIToolsUtil.PostWebRequest(Nobody, "&a=1"));
            Assert.Equal("", ReportBIToolsUtil.PostWebRequest_Noret(Nobody, "&data=1"));
        }
        finally
        {
            // The hook is static and would go on collecting the lines of later tests.
            LoggerHelper.testDebugLog = null;
        }
        Assert.Equal(2, lines.Count(line => line.Contains("post error url :" + Nobody)));
        Assert.Equal(2, lines.Count(line => line.Contains("post error log error:") && line.Contains("refused")));
    }

    [Fact]
    public void Compressed_bodies_stay_raw_behind_their_key()
    {
        Assert.Equal("", ReportBIToolsUtil.PostWebRequest_Noret(server.Address + "/x", "&data=战斗&+%"));
        // Without an equals sign there is no key to split off: the call returns an empty string
        // and posts nothing, which Assert.Single confirms below.
        Assert.Equal("", ReportBIToolsUtil.PostWebRequest_Noret(server.Address + "/x", "&dat"));
        byte[] body = Assert.Single(server.Posted).body;
        // The key "&data=" is six bytes long and stays readable; all bytes behind it are one zlib
        // stream, with no escaping of & + %.
        Assert.Equal("&data=", Encoding.UTF8.GetString(body[..6]));
        Assert.Equal("战斗&+%", Encoding.UTF8.GetString(ZlibUtil.Decompress(body[6..])!));
    }
}
