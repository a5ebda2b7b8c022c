using System.Net;
using System.Net.Sockets;

namespace Play.Tests;

/// <summary>Whoever has the small package can play at once, and the vaults come meanwhile.</summary>
public sealed class SmallPackageTests(SampleGame game) : IClassFixture<SampleGame>
{
    [Fact]
    public void They_come_also_when_the_update_server_is_away_for_a_while()
    {
        using var folder = new TemporaryFolder();
        string site = Directory.CreateDirectory($"{folder.Path}/site").FullName, small = $"{folder.Path}/small";
        int port = FindPort();
        var server = Serve(site, port);
        string address = $"http://127.0.0.1:{port}/";
        Run("publish", game.Files, Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../../Launcher/release")), site, $"{folder.Path}/private.pem", address);
        Run("shrink", game.Files, small);
        File.Copy($"{folder.Path}/publisher.pem", $"{small}/publisher.pem");
        folder.Write("small/update.txt", address);

        using var kim = new Player(game, "kim", files: small);
        RoadTests.ReachTitle(kim);
        server.Dispose();
        RoadTests.Enter(kim, "Kim");
        kim.Ask("player.stand(98, 26, 204.5)");
        kim.WaitUntil("(require('ui.hud').news or ''):find('on their way') ~= nil");
        kim.Picture("9 shut door");

        using var back = Serve(site, port);
        kim.WaitUntil("KX.Utility.PUtil.isSmallABDownloadFinished");
        kim.Ask("require('scene.scenes').open 'vaults'");
        kim.WaitUntil("require('scene.scenes').name == 'vaults'");
        RoadTests.Arrive(kim);
        kim.Picture("10 vaults");
        Assert.DoesNotContain("file not exist", kim.Log);
        kim.Quit();
    }

    private static RunningProgram Serve(string site, int port)
    {
        var server = new RunningProgram("UpdateServer/release/UpdateServer.dll", ["serve", site, $"{port}"]);
        server.WaitFor("gives out");
        return server;
    }

    private static void Run(params string[] arguments)
    {
        using var tool = new RunningProgram("UpdateServer/release/UpdateServer.dll", arguments);
        tool.WaitForEnd();
    }

    private static int FindPort()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }
}
