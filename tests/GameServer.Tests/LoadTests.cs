/*
 * Measures how much CPU time the server's update loop needs while a crowd of simulated clients
 * moves in one place. The server runs on a thread of its own, which reads its own CPU clock before
 * and after the loop, while the test thread creates the walkers and drives them for a fixed time.
 * The walkers count what they receive and time their pings, but these figures are only printed;
 * the assertion checks the cores alone. The flag isOver ends the loop, and its result may be read
 * only after the thread has been joined.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using GameServer.Evenings;
using GameServer.Fights;
using GameServer.Messages;
using Google.Protobuf;

namespace GameServer.Tests;

/// <summary>
/// A load test: measures the CPU time of the server thread with many players. Runs on demand, since the results depend on what else the
/// machine does.
/// </summary>
public sealed partial class LoadTests(ITestOutputHelper output)
{
    /// <summary>
    /// The time for which the crowd walks, also the divisor for messages a second. With a step each
    /// 0.2 seconds, a walker makes about 20 steps in it.
    /// </summary>
    private const double Seconds = 4;

    [Theory(Explicit = true)]
    [InlineData(20, 60, 0.1)]
    [InlineData(200, 0, 0.4)]
    public void The_server_needs_little_CPU_time_for_many_players_and_creatures_in_one_place(int players, int creatures, double maxCores)
    {
        string folder = Directory.CreateTempSubdirectory("velmora-crowd-").FullName;
        // All walkers connect from the loopback address, so the limit per address has to admit as
        // many as the whole server does.
        var limits = Limits.Load() with { MaxPlayers = players, MaxConnections = players, MaxPerAddress = players };
        using var server = new Server(new Options { Port = 0, Data = folder }, ConfigWith(creatures), EveningConfig.Load(), limits);
        bool isOver = false;
        double cores = 0;
        var serving = new Thread(() =>
        {
            // Both readings of the thread's clock must happen on this thread, since the clock
            // counts only the thread that asks. One second of CPU time in four elapsed seconds
            // gives 0.25 cores; the sleep between updates costs almost none.
            var (start, used) = (Stopwatch.GetTimestamp(), ThreadTime());
            for (; !Volatile.Read(ref isOver); Thread.Sleep(5)) server.Update();
            cores = (ThreadTime() - used) / Stopwatch.GetElapsedTime(start).TotalSeconds;
        });
        serving.Start();

        var crowd = Enumerable.Range(0, players).Select(i => new Walker(server.Port, i)).ToArray();
        var watch = Stopwatch.StartNew();
        for (double next = 0; watch.Elapsed.TotalSeconds < Seconds; Thread.Sleep(1))
        {
            foreach (var walker in crowd) walker.Update();
            // Messages are processed about every millisecond, but steps are taken only when the
            // next multiple of 0.2 seconds is reached. As next starts at 0, the first step comes
            // at once.
            if (watch.Elapsed.TotalSeconds < next) continue;
            next += 0.2;
            foreach (var walker in crowd) walker.Walk();
        }

        Volatile.Write(ref isOver, true);
        // The thread assigns cores as its last act, so the value is complete only after this.
        serving.Join();
        double heard = crowd.Sum(static walker => walker.Heard) / Seconds;
        output.WriteLine($"{players} people, {creatures} creatures: {heard:0} messages a second, {cores:0.000} cores, answers after {crowd.Average(static walker => walker.Delay):0} ms, at worst {crowd.Max(static walker => walker.Delay):0}");
        foreach (var walker in crowd) walker.Close();
        TemporaryFolder.Delete(folder);
        Assert.InRange(cores, 0, maxCores);
    }

    /// <summary>Returns a configuration with this many creatures, which always move, but very slowly.</summary>
    private static CombatConfig ConfigWith(int creatures)
    {
        var config = CombatConfig.Load();
        // Lays the creatures out in rows of ten, 4 apart: number 57 gets X = 130 + 7 * 4 = 158 and
        // Z = 100 + 5 * 4 = 120.
        float[][] homes = [.. Enumerable.Range(0, creatures).Select(static i => new[] { 130f + (i % 10 * 4), 100f + (i / 10 * 4) })];
        return config with { Swarms = [], Creatures = new() { ["creeper"] = config.Creatures["creeper"] with { AggroRange = 100, PreferredDistance = 90, Speed = 0.1f, Skills = [], SpawnPoints = homes } } };
    }

    private static double ThreadTime()
    {
        const int OfThread = 3;
        Span<long> time = stackalloc long[2];
        Assert.Equal(0, GetClock(OfThread, time));
        // The clock fills in whole seconds and the remaining nanoseconds: 2 and 500,000,000 become
        // 2.5.
        return time[0] + (time[1] / 1e9);
    }

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int GetClock(int clock, Span<long> secondsAndNanoseconds);

    /// <summary>A client that walks to and fro, counts the received messages and measures the round-trip time.</summary>
    private sealed class Walker
    {
        private readonly TcpSession end;
        private readonly Place place = new() { X = 149, Y = 2.2f, Z = 120 };
        /// <summary>
        /// The timestamp of the ping that is still unanswered, or 0 if there is none.
        /// </summary>
        private long asked;

        public Walker(int port, int number)
        {
            var socket = new Socket(SocketType.Stream, ProtocolType.Tcp);
            socket.Connect(IPAddress.Loopback, port);
            end = new TcpSession(socket, Limits.Load() with { MaxMessageLength = 1 << 20 }, (_, _, length) => Hear(length));
            string key = $"{number:0000000000000000}";
            end.Send(new SessionKey { Key = key });
            // The key is announced before it is used, and the login follows only after that.
            end.UseKey(key);
            foreach (var message in (IMessage[])[new Login { Name = $"Walker {number}" }, new EnterWorld()]) end.Send(message);
        }

        public int Heard { get; private set; }

        /// <summary>The longest round-trip time, in milliseconds.</summary>
        public double Delay { get; private set; }

        public void Update() => end.Update();

        public void Walk()
        {
            // Starting from 149, X goes to 150 and 151 and from then on alternates between these
            // two, so the crowd stays together.
            place.X += place.X > 150 ? -1 : 1;
            end.Send(new Move { Place = place, Speed = 5 });
            // Only one ping is under way at a time; otherwise a reply couldn't be matched to its
            // start time.
            if (asked != 0) return;
            asked = Stopwatch.GetTimestamp();
            end.Send(new Ping());
        }

        public void Close() => end.Close();

        private void Hear(int length)
        {
            Heard++;
            // No other message has the length of a Ping: its header and one encrypted block.
            if (length != 23 || asked == 0) return;
            Delay = Math.Max(Delay, Stopwatch.GetElapsedTime(asked).TotalMilliseconds);
            asked = 0;
        }
    }
}
