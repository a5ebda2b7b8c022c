/*
 * Fills a chat database in a temporary folder with 100,000 lines, then times one insert and one
 * search. Both go through Watch, which adds up processor time for the average that Finish prints
 * before it deletes the folder.
 */
using BenchmarkDotNet.Attributes;
using KX.Manager;
using SQliteUtils;

namespace Bench;

/// <summary>The chat database with 100,000 lines: stores a line, and reads the first 50 from a player or in a channel.</summary>
public class ChatHistoryBenchmark
{
    private readonly ChatRecord line = new() { mygbId = 1, gbId = 7, channelID = 3, rolename = "Ada", text = "Has anybody seen the miller's horse?", time = 1 };
    private readonly string folder = Directory.CreateTempSubdirectory("velmora-bench-").FullName;
    private SQliteManager history = null!;
    private double worked;
    private int count;

    [GlobalSetup]
    public void Fill()
    {
        Engine.Platform.Folders.Lasting = folder;
        history = new SQliteManager();
        // Player 7 wrote 100 of these lines, all in channel 107, and channel 130 holds 2,000, so
        // the two conditions of Find match different lines. Those that Keep adds are from player 7
        // too.
        history.InsertAll([.. Enumerable.Range(0, 100_000).Select(static i => new ChatRecord { mygbId = 1, gbId = i % 1000, channelID = 100 + (i % 50), text = "And so on", time = i })]);
    }

    [Benchmark]
    public int Keep() => Watch(() => history.Insert(line));

    [Benchmark]
    public int Find() => Watch(() => history.FindRecordsByGbIdOrChannelID(1, 7, 130, 50).Count);

    [GlobalCleanup]
    public void Finish()
    {
        Console.WriteLine($"{worked / count * 1000:F0} µs of processor time each");
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// Counts every call, including the warm-up runs of the benchmark.
    /// </summary>
    private int Watch(Func<int> action)
    {
        double start = ThreadClock.Milliseconds;
        int result = action();
        worked += ThreadClock.Milliseconds - start;
        count++;
        return result;
    }
}
