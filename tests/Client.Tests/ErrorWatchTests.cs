using Engine;
using Xunit;

/// <summary>All other tests rely on the error watch: if it misses a kind of failure, they pass wrongly.</summary>
public sealed class ErrorWatchTests : GameTest
{
    [Fact]
    public void Every_kind_of_failure_in_either_log_counts_once_until_it_is_declared()
    {
        ExpectError("planted");
        using var watch = new ClientErrorWatch();
        Log.Warning("harmless");
        Log.Error("planted 1");
        Log.Exception(new InvalidOperationException("planted 2"));
        LoggerHelper.Error("planted 3");
        LoggerHelper.Except(new InvalidOperationException("planted 4"));
        Assert.Equal(4, watch.Undeclared().Count);

        watch.Expect("planted 1");
        Assert.Contains("planted 4", watch.Complaint());
        watch.Allow("planted");
        Assert.Null(watch.Complaint());
        watch.Expect("never logged");
        Assert.Contains("never logged", watch.Complaint());
    }
}
