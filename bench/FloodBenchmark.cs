/*
 * Sends numbered messages over a loopback socket and checks that they reach a handler in order.
 * Connect joins the game's NetworkManager to a local server socket. In OneSecond a task sends
 * 50,000 messages while the calling thread runs frames until the Listener has heard them all. The
 * numbers continue from one iteration to the next, in step with the Listener's count.
 */
using System.Buffers.Binary;
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Engines;
using KX;
using KX.Core;
using KX.Network;

namespace Bench;

/// <summary>Network load test: a minute of 50,000 messages a second, from socket to handler. Fails when one is lost or out of order.</summary>
[MemoryDiagnoser]
[SimpleJob(RunStrategy.Monitoring, launchCount: 1, warmupCount: 1, iterationCount: 60)]
public class FloodBenchmark
{
    private const int MessagesPerSecond = 50_000;

    private readonly FrameWriter writer = new(null);
    private Socket server = null!;
    private Listener listener = null!;
    /// <summary>
    /// Never reset, because Heard isn't either. Only one sending task uses it at a time, as
    /// OneSecond waits for its end.
    /// </summary>
    private int sent;

    [GlobalSetup]
    public void Connect()
    {
        Scenes.Create("Bench");
        var managers = new GameObject(StartUp.gameMgrName);
        AppFacade.instance.AddManager(typeof(NetworkManager));
        listener = managers.AddComponent<Listener>();
        // Port 0 lets the system choose a free port, which is then read back from LocalEndpoint.
        using var door = new TcpListener(IPAddress.Loopback, 0);
        door.Start();
        FrameworkFacade.netManager.ConnectServer("127.0.0.1", (uint)((IPEndPoint)door.LocalEndpoint).Port, useTcp: true);
        server = door.AcceptSocket();
    }

    [GlobalCleanup]
    public void End()
    {
        server.Dispose();
        Scenes.DestroyAll();
    }

    [Benchmark]
    public void OneSecond()
    {
        var sending = Task.Run(SendForASecond);
        for (int last = listener.Heard + MessagesPerSecond; listener.Heard < last; Thread.Sleep(16)) GameLoop.RunFrame(0.016);
        // Also rethrows an exception from the sending task.
        sending.Wait();
    }

    private void SendForASecond()
    {
        byte[] message = new byte[100];
        var watch = Stopwatch.StartNew();
        for (int i = 0; i < MessagesPerSecond; i++)
        {
            // Checks the clock once in 50 messages, which is one millisecond's worth: message
            // 25,000 isn't sent before 0.5 s.
            if (i % 50 == 0) while (watch.Elapsed.TotalSeconds < (double)i / MessagesPerSecond) Thread.Sleep(1);
            // The number fills the first four bytes, which the Listener gets back as cmdId.
            BinaryPrimitives.WriteInt32BigEndian(message, sent++);
            server.Send(writer.Write(message, null, encrypt: false));
        }
    }

    private sealed class Listener : View
    {
        /// <summary>
        /// Both the count of messages so far and the number expected next.
        /// </summary>
        public int Heard { get; private set; }

        public override string[] messages => [NetworkManager.NET_SERVER_DATA];

        public override void OnMessage(IMessage message)
        {
            int id = ((Message)message).cmdId;
            // A gap, a repeat or a swap ends the process at once. Heard has already gone up here,
            // hence the minus 1 in the text.
            if (id != Heard++) Environment.FailFast($"Message {id} came as number {Heard - 1}.");
        }
    }
}
