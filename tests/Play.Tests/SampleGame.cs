using System.Text.Json.Nodes;

namespace Play.Tests;

/// <summary>The packed sample game with its own game server.</summary>
public sealed class SampleGame : IDisposable
{
    internal static readonly string Artifacts = Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../../.."));

    private readonly string folder = Directory.CreateTempSubdirectory("velmora-play-").FullName;
    private readonly int port = FreePort.Find();
    private RunningProgram? server;

    public SampleGame()
    {
        foreach (string entry in Directory.EnumerateFileSystemEntries(SampleContent.Pack())) File.CreateSymbolicLink($"{Files}/{Path.GetFileName(entry)}", entry);
        StartServer();
    }

    /// <summary>The folder in which the screenshots are kept after the tests.</summary>
    internal static string Pictures { get; } = Directory.CreateDirectory(Path.Combine(Artifacts, "play", "pictures")).FullName;

    internal string Files => Directory.CreateDirectory(Path.Combine(folder, "game")).FullName;

    /// <summary>The settings file that the server writes for its clients.</summary>
    internal string ServerSettings => Path.Combine(folder, "server", "client_settings.json");

    /// <param name="numbers">A folder with other configuration files; null for the default ones.</param>
    internal void StartServer(string? numbers = null)
    {
        string[] rules = numbers is null ? [] : ["--numbers", numbers];
        server = new RunningProgram(
            "GameServer/release/GameServer.dll", ["--port", $"{port}", "--data", Path.Combine(folder, "server"), "--land", Path.Combine(Files, "land", "valley.heights"), .. rules]);
        server.WaitFor("Listening on 127.0.0.1:");
    }

    internal void StopServer() => server?.Dispose();

    internal string CreateFolder(string player)
    {
        string own = Directory.CreateDirectory(Path.Combine(folder, player)).FullName;
        var settings = JsonNode.Parse(File.ReadAllText(ServerSettings))!;
        settings["ConsoleSocket"] = true;
        File.WriteAllText(Path.Combine(own, "client_settings.json"), settings.ToJsonString());
        return own;
    }

    public void Dispose()
    {
        StopServer();
        TemporaryFolder.Delete(folder);
    }
}
