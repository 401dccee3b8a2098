/*
 * Checks the client's logger from the call down to files, in-game console, listeners and error
 * reports. CommonTest collects each logged line in memory, and File reads what reached the disk
 * after flushing the writer. LoggerHelper keeps its settings in static members, so Dispose puts
 * them back before the base class cleans up. Tests that provoke errors announce them first with
 * ExpectError.
 */
using System.Text;
using System.Web;
using Engine;
using Xunit;

public class LoggerTests : CommonTest
{
    /// <summary>
    /// Flushes first, since lines may still be waiting to be written. Single makes the test fail
    /// unless exactly one file matches. The name hides System.IO.File in this class, hence the full
    /// names elsewhere.
    /// </summary>
    string[] File(string pattern)
    {
        LogWriter.Flush();
        return System.IO.File.ReadAllLines(Directory.GetFiles(Folder, pattern, SearchOption.AllDirectories).Single());
    }

    public override void Dispose()
    {
        LoggerHelper.CurrentLogLevels = (LogLevel)63;
        LoggerHelper.DebugFilterStr = LoggerHelper.ContextInfo = "";
        LoggerHelper.ShowLogLocal = false;
        LoggerHelper.localShowLog = [];
        LoggerHelper.localShowLog_error = [];
        base.Dispose();
    }

    [Fact]
    public void Two_threads_write_one_file_each_in_its_own_order()
    {
        void Write(string name)
        {
            for (int i = 0; i < 500; i++)
                LoggerHelper.Warning($"{name} {i}", false);
        }
        var other = new Thread(() => Write("b"));
        other.Start();
        Write("a");
        other.Join();

        string[] lines = File("log_*.txt");
        Assert.Equal("start.....", lines[0]);
        // Two times 500 lines and the opening line.
        Assert.Equal(1001, lines.Length);
        foreach (string name in (string[])["a", "b"])
            Assert.Equal(
                Enumerable.Range(0, 500).Select(i => $" [WARNING]: {name} {i}"),
                lines.Where(l => l.Contains($": {name} ")).Select(l => l[23..])
            );
    }

    [Fact]
    public void The_mask_decides_and_lines_have_their_forms()
    {
        ExpectError("]: e\n", "with stack", "engine", "[EXCEPT]: where");
        // This mask shuts out debug lines and warnings but lets ERROR and EXCEPT through.
        LoggerHelper.CurrentLogLevels = (LogLevel)56;
        LoggerHelper.Debug("d");
        LoggerHelper.Warning("w");
        Log.Warning("engine");
        Assert.Empty(log);
        Assert.True(LoggerHelper.CheckLogLv(LogLevel.ERROR | LogLevel.EXCEPT) && LoggerHelper.CheckLogLv(LogLevel.NONE));

        LoggerHelper.CurrentLogLevels = (LogLevel)63;
        LoggerHelper.Debug("d");
        LoggerHelper.Error("e", false);
        LoggerHelper.Error("with stack");
        Log.Error("engine");
        Log.Info("engine");
        LoggerHelper.Except(new Exception("outer", new Exception("inner")), "where");

        Assert.StartsWith(" [DEBUG]: The_mask_decides_and_lines_have_their_forms(): d Index = ", log[0]);
        Assert.Equal(" [ERROR]: e\n", log[1]);
        Assert.Contains(nameof(The_mask_decides_and_lines_have_their_forms), log[2].Split('\n')[1]);
        // The engine's Info leaves no line even with the full mask, and of the nested exceptions
        // only the outer message appears.
        Assert.Equal([" [SYS_ERROR]: engine\n", " [EXCEPT]: where\nouter"], log[3..]);
    }

    [Fact]
    public void A_log_file_ends_at_its_limit_and_old_ones_are_deleted()
    {
        string folder = Directory.CreateDirectory(Folder + "/log").FullName;
        string today = $"{folder}/log_{DateTime.Now:yyyyMMdd}.txt";
        // Today's file is made almost full beforehand, with 30 bytes to spare. A flood line takes
        // 23 characters of time and 17 of text, so the first one crosses the limit and the closing
        // note follows it.
        using (var file = System.IO.File.Create(today))
            file.SetLength(LogWriter.MostBytes - 30);
        foreach (string old in (string[])["log_20200101.txt", "f2Log_20200101.txt"])
        {
            System.IO.File.WriteAllText($"{folder}/{old}", "old");
            System.IO.File.SetLastWriteTimeUtc($"{folder}/{old}", DateTime.UtcNow.AddDays(-8));
        }
        for (int i = 0; i < 100; i++)
            LoggerHelper.Warning("flood", false);
        LogWriter.Flush();

        Assert.Equal([today], Directory.GetFiles(folder));
        string[] lines = System.IO.File.ReadAllLines(today);
        Assert.Equal(1, lines.Count(line => line.Contains("flood")));
        Assert.StartsWith("The log ends here: it has reached 50 MB.", lines[^1]);
    }

    [Fact]
    public void An_unwritable_folder_costs_the_file_and_nothing_else()
    {
        ExpectError("]: x", "]: y");
        // A file named "log" stands where the log folder would have to be created.
        System.IO.File.WriteAllText(Folder + "/log", "in the way");
        LoggerHelper.Error("x", false);
        LoggerHelper.Error("y", false);
        LogWriter.Flush();
        Assert.Equal([" [ERROR]: x\n", " [ERROR]: y\n"], log);
        Assert.NotEqual("", LoggerHelper.ContextInfo);
    }

    [Fact]
    public void Errors_are_announced_once_and_never_from_inside_the_announcement()
    {
        ExpectError("]: main", "]: listener", "]: worker", "broadcast error:");
        var told = new List<string>();
        LoggerHelper.ShowLogLocal = true;
        Messenger.AddListener<string>(
            "LOG_UPDATE",
            text =>
            {
                told.Add(text);
                // Logged while the announcement is still running, this error reaches the log but
                // must not call the listener again, which would never end.
                LoggerHelper.Error("listener", false);
                throw new InvalidOperationException();
            }
        );

        LoggerHelper.Error("main", false);
        Assert.Equal([" [ERROR]: main\n"], told);
        Assert.Equal(["main", "listener"], ErrorTexts[..2]);

        var worker = new Thread(() => LoggerHelper.Error("worker", false));
        worker.Start();
        worker.Join();
        // An error from another thread is held back and reaches the listener only with the next
        // step of the world.
        Assert.Single(told);
        World.Step(0.1f);
        Assert.Equal(" [ERROR]: worker\n", told[1]);
    }

    [Fact]
    public void The_console_keeps_the_last_lines_in_colour()
    {
        ExpectError("]: first");
        LoggerHelper.ShowLogLocal = true;
        LoggerHelper.Error("first", false);
        for (int i = 0; i < 10_000; i++)
            LoggerHelper.Warning("w", false);

        // With the error, 10,001 lines were logged, so the oldest one, the error itself, has
        // dropped out. The separate error list still holds it.
        Assert.Equal(10_000, LoggerHelper.localShowLog.Count);
        Assert.Matches(@"^\[ffff00\]\d\d:\d\d:\d\d,\d{3} \[WARNING\]: w\[-\]$", LoggerHelper.localShowLog[0]);
        Assert.Matches(@"^<color=#ff0000>.* \[ERROR\]: first\n</color>$", Assert.Single(LoggerHelper.localShowLog_error));
    }

    [Fact]
    public void Test_logs_of_one_minute_share_a_file_and_combat_logs_have_plain_names()
    {
        LoggerHelper.CreateTestLog("one");
        LoggerHelper.CreateTestLog("two");
        // The path characters in the name must not lead the file out of the combatlog folder.
        CombatLoggerHelper.InitLogWriter("../a:b/c");
        CombatLoggerHelper.Debug("hit");

        // a minute may end between the two lines, which then go to two files
        var files = Directory.GetFiles(Folder + "/log", "LogTest_*.txt").Order().SelectMany(System.IO.File.ReadAllLines);
        // The query above opens the files only when the assertion runs through it, so this flush
        // still comes in time. Their names, however, were collected already.
        LogWriter.Flush();
        Assert.Equal(["start.....", "one", "start.....", "two"], files);
        Assert.Equal(["start.....", "hit"], File("*c_*.txt"));
        Assert.Equal(Folder + "/combatlog/", CombatLoggerHelper.LogWriter!.LogPath);
        CombatLoggerHelper.LogWriter.Release();
    }

    [Fact]
    public void An_error_reaches_the_report_address_as_one_form_value()
    {
        ExpectError("a = b & c");
        using var server = new FileServer();
        // The error is logged while there is no address yet, so it has to wait and go out once one
        // is set.
        LoggerHelper.reportUrl = null;
        LoggerHelper.ContextInfo = "context";
        LoggerHelper.userid = "a&b+c";
        LoggerHelper.StartPostError();
        try
        {
            LoggerHelper.Error("a = b & c", false);
            LoggerHelper.reportUrl = server.Address;

            StepUntil(() => !server.Posted.IsEmpty);
            string form = Encoding.UTF8.GetString(server.Posted.Single().body);
            var values = HttpUtility.ParseQueryString(form);
            // The message holds '=' and '&', which would split it into several form values if it
            // were not escaped. The context goes in front of it.
            Assert.Equal("context\n [ERROR]: a = b & c\n", values["msg"]);
            Assert.Equal("0", values["tp"]);
            Assert.Equal("a&b+c", values["userid"]);
            Assert.Contains($"&device={LoggerHelper.deviceModel};o:", form);
        }
        finally
        {
            // Ends the posting and clears the static address and user, which would otherwise last
            // into later tests.
            LoggerHelper.Dispose();
            LoggerHelper.reportUrl = LoggerHelper.userid = null;
        }
    }
}
