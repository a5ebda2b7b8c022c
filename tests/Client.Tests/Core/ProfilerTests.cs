/*
 * Opens many overlapping profiled regions, ends them out of order and checks the counts and times
 * recorded by name and detail.
 */
using KX.Utility;

namespace Client.Tests.Core;

public sealed class ProfilerTests : IDisposable
{
    public void Dispose() => FunctionProfiler.ClearAll();

    [Fact]
    public void Many_profiled_regions_may_be_open_and_end_in_any_order()
    {
        FunctionProfiler.ClearAll();
        double start = Time.RealTime;
        int[] open = [.. Enumerable.Range(0, 1001).Select(_ => FunctionProfiler.BeginSample("many", null))];
        Assert.Equal(1001, open.Distinct().Count());
        var outer = new FunctionProfiler.Scope("a", "x");
        var inner = new FunctionProfiler.Scope("b", "x");
        Thread.Sleep(20);
        outer.Dispose();
        inner.Dispose();
        foreach (int id in open) FunctionProfiler.EndSample(id);

        // A null detail is recorded under the empty string.
        Assert.Equal(1001, FunctionProfiler.name2Records["many"][""].count);
        var a = FunctionProfiler.name2Records["a"]["x"];
        // With a single record, the longest time equals the total.
        Assert.Equal((1, a.maxTime), (a.count, a.totalTime));
        // The lower bound leaves 5 ms of tolerance below the sleep of 20 ms.
        Assert.InRange(a.totalTime, 0.015, Time.RealTime - start);
        Assert.ThrowsAny<ArgumentOutOfRangeException>(() => FunctionProfiler.EndSample(-1));
    }
}
