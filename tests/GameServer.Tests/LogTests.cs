/*
 * Checks that trouble with the log neither stops the server nor floods the output. Each test
 * starts a server that logs to an in-memory stream, which the test can make fail or block, lets
 * clients connect, and examines the collected text once the server has been disposed.
 */
using System.Text;
using GameServer.Evenings;
using GameServer.Fights;

namespace GameServer.Tests;

public sealed class LogTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("velmora-server-").FullName;
    private readonly Output output = new();

    public void Dispose() => TemporaryFolder.Delete(folder);

    [Fact]
    public void Log_lines_that_cannot_be_written_are_counted_without_stopping_the_server()
    {
        using (var server = Start())
        {
            // The first lines must be written before the output starts to fail, or they would be
            // among the missing ones.
            Assert.True(SpinWait.SpinUntil(() => output.Text.Contains("Listening"), TimeSpan.FromSeconds(30)));
            output.IsFull = true;
            using var ada = new TestClient(server);
            ada.Enter("Ada");
            Assert.True(output.Failed.Wait(TimeSpan.FromSeconds(30)));
            output.IsFull = false;
            // From here on, writing blocks instead of failing. Ada still has to see Bob appear, so
            // the game can't be waiting for the log.
            output.Unblocked.Reset();
            using var bob = new TestClient(server);
            bob.Enter("Bob");
            ada.ReadUntil<Messages.Appear>();
            // A blocked write waits without a time limit, so it must be released before the server
            // is disposed.
            output.Unblocked.Set();
        }

        Assert.Contains("\nLines missing here: 1.\n", output.Text);
        Assert.DoesNotMatch("Ada .* enters the world", output.Text);
        Assert.Matches("Bob .* enters the world", output.Text);
    }

    [Fact]
    public void Log_lines_about_connections_without_a_login_are_rate_limited()
    {
        using (var server = Start())
        {
            for (int i = 0; i < 100; i++)
            {
                using var stranger = new TestClient(server);
                stranger.ReadNothing();
            }

            using var ada = new TestClient(server);
            ada.Enter("Ada");
        }

        // At least 100 lines would appear if each stranger caused one. Ada's line must still get
        // through after them.
        Assert.InRange(output.Text.Count(static letter => letter == '\n'), 10, 60);
        Assert.Matches("Ada .* enters the world", output.Text);
    }

    private Server Start() => new(new Options { Port = 0, Data = folder, Log = output }, CombatConfig.Load() with { Creatures = [], Swarms = [] }, EveningConfig.Load(), Limits.Load());

    /// <summary>An output that can be blocked, like a paused terminal, or fail, like a full disk.</summary>
    private sealed class Output : MemoryStream
    {
        public bool IsFull { get; set; }

        public ManualResetEventSlim Failed { get; } = new();

        public ManualResetEventSlim Unblocked { get; } = new(initialState: true);

        public string Text => Encoding.UTF8.GetString(ToArray());

        public override void Write(ReadOnlySpan<byte> buffer)
        {
            // Blocking comes before the check for failure, so a released write goes by the value
            // that IsFull has by then.
            Unblocked.Wait();
            if (IsFull)
            {
                Failed.Set();
                throw new IOException("No space left on device");
            }

            base.Write(buffer);
        }
    }
}
