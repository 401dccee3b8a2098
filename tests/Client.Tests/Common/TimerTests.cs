/*
 * Drives two timer services by a clock that moves only when told to, so that each run falls on a
 * known millisecond. Tick advances the clock and pumps TimerManager2, and Note records the time of
 * the run. TimerManager2 knows a timer by its handler and logs failures; TimerManager knows it by
 * its id and lets exceptions through to the caller of its Tick.
 */
using Xunit;

public class TimerTests : CommonTest
{
    readonly List<string> runs = [];
    int now;

    public TimerTests() => Tick(0);

    void Tick(int milliseconds)
    {
        // The clock must move before the pump, and now with it, or a handler would note the time
        // of the previous tick.
        clock.Advance(milliseconds);
        now += milliseconds;
        TimerManager2.Tick();
    }

    void Note() => runs.Add(now + "");

    [Fact]
    public void A_handler_has_one_timer_and_arming_it_again_moves_it()
    {
        Assert.Equal(1u, TimerManager2.AddTimer(100, 0, Note));
        // The same handler again: the timer gets a new id and its due time moves from 100 to 300.
        // It runs at 310 because a timer is due only once its time has passed, not when it is just
        // reached.
        Assert.Equal(2u, TimerManager2.AddTimer(300, 0, Note));
        for (int i = 0; i < 35; i++)
            Tick(10);
        Assert.Equal(["310"], runs);
    }

    [Fact]
    public void Repeats_without_catching_up_until_it_is_ended_from_inside()
    {
        void Repeat()
        {
            Note();
            if (runs.Count == 3)
                TimerManager2.DelTimer(Repeat);
        }
        TimerManager2.AddTimer(0, 100, Repeat);

        Tick(0);
        Assert.Empty(runs);
        Tick(1);
        // The long gap brings one run, not ten. The rhythm stays on multiples of 100: nothing
        // happens at 1100, which is only reached, and the next run comes at 1101.
        Tick(1000);
        Tick(99);
        Tick(1);
        Tick(500);
        Assert.Equal(["1", "1001", "1101"], runs);
    }

    /// <summary>A frame is no whole number of milliseconds.</summary>
    [Fact]
    public void Ten_minutes_at_30_frames_a_second_are_600_seconds()
    {
        // The constructor has already pumped on the other clock, so the service is reset before
        // the source is changed.
        TimerManager2.Reset();
        var frames = new FrameClock();
        TimerClock.Source = frames;
        TimerManager2.Tick();
        TimerManager2.AddTimer(1000, 1000, Note);
        // Drops the runs of the first 599 seconds, so that only the one due at 600 can be left.
        // Counting 33 ms for a frame of 33.3 would lose 6 seconds over 18000 frames.
        TimerManager2.AddTimer(599_900, 0, runs.Clear);
        for (; frames.Passed < 600 * 30; frames.Passed++)
            TimerManager2.Tick();
        Assert.Empty(runs);
        // The loop ended with Passed at 18000, exactly 600 seconds, where the timer is not yet
        // due; the next frame is past it.
        frames.Passed++;
        TimerManager2.Tick();
        Assert.Single(runs);
    }

    sealed class FrameClock : TimeProvider
    {
        public long Passed;
        public override long TimestampFrequency => 30;

        public override long GetTimestamp() => Passed;
    }

    [Fact]
    public void A_failure_ends_its_timer_only()
    {
        ExpectError("do action error1:no");
        void Fail() => throw new InvalidOperationException("no");
        TimerManager2.AddTimer(1, 10, Fail);
        TimerManager2.AddTimer(5, 0, Note);

        Tick(20);
        // A second failure would be logged here if the repeating timer had survived its first one.
        Tick(20);

        Assert.Equal(["20"], runs);
        Assert.StartsWith("do action error1:no,stack:", Assert.Single(ErrorTexts));
    }

    [Fact]
    public void Slow_handlers_leave_the_rest_to_the_next_frame()
    {
        for (int i = 0; i < 30; i++)
        {
            // The loop variable is shared by all the lambdas, so each needs a copy of its own.
            int number = i;
            TimerManager2.AddTimer(
                (uint)i,
                0,
                () =>
                {
                    clock.Advance(1);
                    runs.Add(number + "");
                }
            );
        }
        // All 30 are due, but each uses up 1 ms of the clock, and the pump stops after 20 of them.
        // The next pump runs the other ten, still in order of their start.
        Tick(100);
        Assert.Equal(20, runs.Count);
        Tick(0);
        Assert.Equal(Enumerable.Range(0, 30).Select(i => i + ""), runs);
    }

    /// <summary>
    /// The start is read as a signed number: uint.MaxValue becomes -1 and is due at once, while
    /// int.MaxValue stays a far future time.
    /// </summary>
    [Theory]
    [InlineData(uint.MaxValue, 1)]
    [InlineData(int.MaxValue, 0)]
    public void A_start_beyond_the_signed_range_is_a_negative_delay(uint start, int expected)
    {
        TimerManager2.AddTimer(start, 0, Note);
        Tick(1);
        Assert.Equal(expected, runs.Count);
    }

    /// <summary>Waiting for a late answer with a new function each frame must not keep the frame from ending.</summary>
    [Fact]
    public void Next_frame_calls_run_once_and_those_they_add_a_pump_later()
    {
        ExpectError("do action error2:no");
        void Poll()
        {
            Note();
            if (runs.Count < 4) // a call that went on for ever would run in the tests behind this one
                TimerManager2.CallNextFrame(() => Poll());
        }
        TimerManager2.CallNextFrame(runs.Add, "first");
        // The same function is already waiting, so this call is dropped and the first argument
        // stands.
        TimerManager2.CallNextFrame(runs.Add, "second");
        TimerManager2.CallNextFrame(() => throw new InvalidOperationException("no"));
        TimerManager2.CallNextFrame(Poll);

        Tick(1);
        Assert.Equal(["first", "1"], runs);
        Tick(1);
        Tick(1);
        Assert.Equal(["first", "1", "2", "3"], runs);
    }

    [Fact]
    public void Workers_may_arm_and_remove_while_the_pump_runs()
    {
        int count = 0;
        var workers = Enumerable
            .Range(0, 4)
            .Select(_ => new Thread(() =>
            {
                // each lambda captures its own variable, so each is a handler of its own
                foreach (int one in Enumerable.Repeat(1, 2000))
                {
                    TimerManager2.AddTimer(0, 0, () => count += one);
                    TimerManager2.CallNextFrame(() => count += one);
                    void Never() => count += one * 1_000_000;
                    TimerManager2.AddTimer(1_000_000, 0, Never);
                    TimerManager2.DelTimer(Never);
                }
            }))
            .ToList();
        workers.ForEach(worker => worker.Start());
        while (workers.Any(worker => worker.IsAlive))
            Tick(1);
        // Timers armed with delay 0 during the last pump need a later millisecond to be due. The
        // sum is 4 threads times 2000 rounds times 2 calls; a single Never would add a million.
        Tick(1);
        Tick(1);
        Assert.Equal(16_000, count);
    }

    [Fact]
    public void The_service_by_id_keeps_every_timer_and_lets_failures_out()
    {
        TimerManager.Tick();
        void Fail()
        {
            Note();
            throw new InvalidOperationException();
        }
        uint first = TimerManager.AddTimer(10, 0, Note);
        TimerManager.AddTimer(10, 0, Note);
        TimerManager.DelTimer(first);
        TimerManager.AddTimer(5, 20, Fail);

        clock.Advance(11);
        // The exception ends this pump before the other timer is reached, so Note runs in the next
        // one. The failing timer stays armed and throws again 20 ms later.
        Assert.Throws<InvalidOperationException>(TimerManager.Tick);
        TimerManager.Tick();
        Assert.Equal(2, runs.Count);
        clock.Advance(20);
        Assert.Throws<InvalidOperationException>(TimerManager.Tick);

        TimerManager.Reset();
        Assert.Equal(1u, TimerManager.AddTimer(0, 0, Note));
    }

    /// <summary>
    /// The second form drops whole hours, so 3725 gives 2:05, and the third names only the largest
    /// unit. Negative durations count as zero.
    /// </summary>
    [Theory]
    [InlineData(0, "00:00:00", "0:00", "0分钟")]
    [InlineData(-61, "00:00:00", "0:00", "0分钟")]
    [InlineData(65, "00:01:05", "1:05", "1分钟")]
    [InlineData(3725, "01:02:05", "2:05", "1小时")]
    [InlineData(360000, "100:00:00", "0:00", "4天")]
    public void Durations_as_text(int seconds, string full, string minutes, string rounded)
    {
        Assert.Equal(
            [full, minutes, rounded],
            [TimerManager2.getTimeFmt(seconds), TimerManager2.getTimeFm(seconds), TimerManager2.getTimeStr(seconds)]
        );
    }
}
