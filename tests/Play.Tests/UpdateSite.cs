namespace Play.Tests;

/// <summary>A folder for updates with a real update server.</summary>
internal sealed class UpdateSite : IDisposable
{
    private readonly TemporaryFolder folder = new();
    private readonly int port = FreePort.Find();
    private RunningProgram? server;

    public UpdateSite()
    {
        Directory.CreateDirectory(Files);
        Serve();
    }

    public string Files => $"{folder.Path}/site";

    public string Address => $"http://127.0.0.1:{port}/";

    public string Key => $"{folder.Path}/private.pem";

    public string PublicKey => $"{folder.Path}/publisher.pem";

    public void Serve()
    {
        server = new RunningProgram("UpdateServer/release/UpdateServer.dll", ["serve", Files, $"{port}"]);
        server.WaitFor("Serving");
    }

    public void GoAway() => server?.Dispose();

    /// <summary>Publishes a packed game together with the program from the build output. Returns the output of the publishing tool.</summary>
    public string Publish(string game) => Run("publish", game, Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../../Launcher/release")), Files, Key, Address);

    public static string Run(params string[] arguments)
    {
        using var tool = new RunningProgram("UpdateServer/release/UpdateServer.dll", arguments);
        tool.WaitForEnd();
        return tool.Output;
    }

    public void Dispose()
    {
        GoAway();
        folder.Dispose();
    }
}
