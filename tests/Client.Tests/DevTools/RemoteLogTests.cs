/*
 * Plays the part of the log viewer: a listener on the loopback address to which the remote log
 * connects as a client. Accept takes a connection and its greeting line, and Read decodes one
 * entry per line. The test drops the first connection, logs meanwhile and expects that entry on
 * the second.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Text.Json;
using KX.Const;
using KX.DevTools;

namespace Client.Tests.DevTools;

public sealed class RemoteLogTests : IDisposable
{
    /// <summary>
    /// Port 0 lets the system pick a free port, which is known only after Start.
    /// </summary>
    private readonly TcpListener viewer = new(IPAddress.Loopback, 0);

    public void Dispose()
    {
        viewer.Dispose();
        ClientSettings.Current = new ClientSettings();
    }

    [Fact]
    public void Log_viewer_also_receives_entries_that_were_logged_while_it_was_disconnected()
    {
        viewer.Start();
        ClientSettings.Current = new ClientSettings { LogViewer = $"{viewer.LocalEndpoint}" };
        using var log = RemoteLog.Start();
        // Leaving this block closes the connection, which is how the viewer goes away.
        using (var first = Accept())
        {
            Log.Error("the mill\r\n\"stands\"");
            Assert.Equal(("the mill\r\n\"stands\"", "Error"), Read(first));
        }

        Log.Warning("while away");
        using var second = Accept();
        Assert.Equal(("while away", "Warning"), Read(second));
        Log.Info("back");
        // The log entries about the lost connection come in between.
        var next = Read(second);
        while (next.Text != "back") next = Read(second);
        Assert.Equal("Log", next.Level);
    }

    private StreamReader Accept()
    {
        var reader = new StreamReader(viewer.AcceptTcpClient().GetStream());
        Assert.StartsWith("CMD_START ", reader.ReadLine());
        return reader;
    }

    private static (string Text, string Level) Read(StreamReader reader)
    {
        string line = reader.ReadLine()!;
        Assert.StartsWith("CMD_LOG ", line);
        using var json = JsonDocument.Parse(line["CMD_LOG ".Length..]);
        return (Decode("log"), Decode("type"));

        // Texts travel as Base64, so a line break within an entry can't end its line early.
        string Decode(string name) => Encoding.UTF8.GetString(json.RootElement.GetProperty(name).GetBytesFromBase64());
    }
}
