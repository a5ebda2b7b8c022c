/*
 * Builds the installation archive in a temporary copy of the source tree, unpacks it elsewhere and
 * starts a client from it. Then it publishes changed scripts on an update site, and a second start
 * of the same installation must fetch them. That client is finally made to hang and is ended from
 * outside.
 */
using System.Diagnostics;
using System.IO.Compression;

namespace Play.Tests;

/// <summary>The installation package for players, run as on a machine without .NET.</summary>
public sealed class PackageTests(SampleGame game) : IClassFixture<SampleGame>
{
    [Fact]
    public void An_unpacked_installation_runs_receives_updates_and_can_be_terminated_while_it_hangs()
    {
        using var folder = new TemporaryFolder();
        using var site = new UpdateSite();
        string sources = Path.GetFullPath(Path.Combine(SampleGame.Artifacts, ".."));
        // Marks everything as built and packed.
        foreach (string entry in Directory.EnumerateFileSystemEntries(sources).Where(static entry => Path.GetFileName(entry) is not ("artifacts" or "package" or ".git")))
            File.CreateSymbolicLink($"{folder.Path}/{Path.GetFileName(entry)}", entry);
        // The loop above leaves this entry out, since copying onto an existing one would fail. It
        // also leaves out artifacts, so that the archive is written into the temporary folder.
        File.Copy($"{sources}/package", $"{folder.Path}/package");
        // These come before the links below, which need the artifacts folder to exist.
        foreach (string stamp in (string[])["built", "servers", "recipes", "packed"]) folder.Write($"artifacts/{stamp}", "");
        foreach (string built in (string[])["bin", "obj"]) File.CreateSymbolicLink($"{folder.Path}/artifacts/{built}", $"{SampleGame.Artifacts}/{built}");
        File.CreateSymbolicLink($"{folder.Path}/artifacts/game", SampleContent.Pack());

        Run($"{folder.Path}/package", site.Files, site.Key, site.Address, game.ServerSettings);
        Run("tar", "-C", Directory.CreateDirectory($"{folder.Path}/elsewhere").FullName, "-xf", Directory.GetFiles($"{folder.Path}/artifacts", "*.tar.gz").Single());
        string unpacked = $"{folder.Path}/elsewhere/{GameProgram.Name}";
        using (var lea = new RunningClient(game, "lea", package: unpacked))
        {
            GameFlowTests.ReachTitle(lea);
            lea.Quit();
        }

        string next = $"{folder.Path}/next";
        // The L follows links and copies what they point to, so the change below can't reach the
        // files that the fixture shares.
        Run("cp", "-rL", game.Files, next);
        using (var scripts = ZipFile.Open($"{next}/lua64.zip", ZipArchiveMode.Update))
        {
            string text;
            // The text must be read and the entry closed before it is deleted. Without the
            // deletion, the archive would hold two entries of the same name.
            using (var reader = new StreamReader(scripts.GetEntry("main.lua")!.Open())) text = reader.ReadToEnd();
            scripts.GetEntry("main.lua")!.Delete();
            using var writer = new StreamWriter(scripts.CreateEntry("main.lua").Open());
            writer.Write($"isFresh = true\n{text}");
        }

        Assert.Contains("Scripts: 2", site.Publish(next));
        using var again = new RunningClient(game, "lea", package: unpacked);
        // Only the published main.lua sets this global, so it proves that the update was fetched
        // and run.
        Assert.Equal("true", again.Ask("return isFresh"));
        GameFlowTests.ReachTitle(again);
        again.EndWhileHanging();
        Assert.Contains("The process is killed.", again.Log);
    }

    /// <summary>
    /// Only the errors are redirected, so reading them to the end can't block on a second pipe.
    /// They become the message if the exit code isn't 0.
    /// </summary>
    private static void Run(string program, params string[] arguments)
    {
        using var process = Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardError = true })!;
        string problem = process.StandardError.ReadToEnd();
        process.WaitForExit();
        Assert.True(process.ExitCode == 0, problem);
    }
}
