/*
 * Checks that an update survives being killed at a random moment. The test publishes numbered
 * versions of scripts, bundles and code, whose files contain just their version number, and
 * RunAndKill starts this same test assembly as a second program that updates in the shared folder.
 * After each kill, the Find methods read which version of each part is there. The two programs
 * share the folder through an environment variable, and the file "begun" tells that the update
 * starts.
 */
using System.Diagnostics;
using System.Text.Json;
using Client.Tests.Core;
using KX.Const;
using KX.Manager;
using Startup;
using UpdateServer;

namespace Client.Tests.Update;

/// <summary>Kills programs while they update. UPDATE_KILLS says how many, for those who have more time.</summary>
public sealed class KillTests
{
    private const string FolderVariable = "UPDATE_KILL_FOLDER";
    private const int Scripts = 60;
    private const int Bundles = 20;

    [Fact]
    public void An_update_that_is_killed_leaves_the_old_version_or_the_new_one()
    {
        int kills = int.Parse(Environment.GetEnvironmentVariable("UPDATE_KILLS") ?? "4");
        using var game = new UpdatedGame();
        // The seed appears in the messages of failures, so that the same series of delays can be
        // tried again.
        int newest = 0, seed = Environment.TickCount;
        var random = new Random(seed);
        game.Package(Version("lua", Scripts, 1));
        game.PackageBundles(Version("bundle", Bundles, 1));
        Publish();
        for (int i = 0; i < kills; i++)
        {
            RunAndKill(random.Next(500));
            string when = $"seed {seed}, kill {i}";
            int[] installed = [FindScripts(when), FindBundles(when), FindCode()];
            // The parts may differ from each other, but each must be whole and at most one version
            // behind: with 3 as the newest, "3 2 2" passes and "3 1 3" fails.
            Assert.All(installed, version => Assert.True(version == newest || version == newest - 1, $"{string.Join(' ', installed)} of {newest}, {when}"));
            // The next version waits until all parts have the newest one. Otherwise a part could
            // fall two versions behind, and the check above would fail without a fault in the
            // update.
            if (Array.TrueForAll(installed, version => version == newest)) Publish();
        }

        Assert.True(game.Start());
        Assert.Equal((newest, newest), (FindScripts("the last start"), FindBundles("the last start")));

        void Publish()
        {
            newest++;
            game.Publish(newest, Version("lua", Scripts, newest));
            game.PublishBundles(PatchTime.Login, Version("bundle", Bundles, newest));
            game.PublishCode(newest);
        }

        int FindBundles(string when)
        {
            game.FindBundles();
            // Equal contents collapse into one entry, so a mixture of versions gives two or more
            // and fails below.
            var versions = Enumerable.Range(0, Bundles).Select(i => game.Read($"s{i}.bundle")).Distinct().ToArray();
            Assert.True(versions.Length == 1, when);
            return int.Parse(versions[0]!);
        }
    }

    /// <summary>What the program does that is killed. By itself it is no test.</summary>
    [Fact(Explicit = true)]
    public void Update_in_the_folder_of_another_test()
    {
        string folder = Environment.GetEnvironmentVariable(FolderVariable)!;
        using var game = new GameInFolder();
        (Folders.Lasting, Folders.Cache, Folders.Packaged) = (folder, Path.Combine(folder, "cache"), Path.Combine(folder, "packaged"));
        game.Add<AsyncRequestManager>();
        // Written when the folders are set and just before the update, so that the delay before
        // the kill doesn't include the start of the runtime.
        File.WriteAllText(Path.Combine(folder, "begun"), "");
        CodeUpdate.Begin()!.Finish();
        UpdatedGame.Start(new ResourcesManagerHandler());
    }

    /// <summary>
    /// Version("lua", 60, 3) gives s0.lua to s59.lua, each with the content "3".
    /// </summary>
    private static (string, string)[] Version(string kind, int count, int number) => [.. Enumerable.Range(0, count).Select(i => ($"s{i}.{kind}", $"{number}"))];

    /// <summary>The version of the code that the next start would load; 0 for that of the package.</summary>
    private static int FindCode()
    {
        string folder = GameCode.FindNewest();
        TrialRun.Pass();
        return folder == GameCode.Downloaded ? int.Parse(File.ReadAllText(Path.Combine(folder, "game.dll"))) : 0;
    }

    private static void RunAndKill(int milliseconds)
    {
        string begun = Path.Combine(Folders.Lasting, "begun");
        // A file left by the previous run would otherwise end the wait before the new program has
        // begun.
        File.Delete(begun);
        string method = $"{typeof(KillTests).FullName}.{nameof(Update_in_the_folder_of_another_test)}";
        var start = new ProcessStartInfo("dotnet", [typeof(KillTests).Assembly.Location, "-explicit", "only", "-method", method])
        {
            RedirectStandardOutput = true,
            Environment = { [FolderVariable] = Folders.Lasting },
        };
        using var program = Process.Start(start)!;
        // The output is read and dropped, since a full pipe would block the program.
        program.OutputDataReceived += static (_, _) => { };
        program.BeginOutputReadLine();
        // The wait also ends if the program exits early; the second check of the file turns that
        // into a failure.
        Assert.True(SpinWait.SpinUntil(() => File.Exists(begun) || program.HasExited, 30_000) && File.Exists(begun));
        Thread.Sleep(milliseconds);
        program.Kill();
        // The files are examined only after the process is gone.
        program.WaitForExit();
    }

    /// <summary>The version of all scripts, which must be one, and the one that their list tells of. 0 before the first.</summary>
    private static int FindScripts(string when)
    {
        // The kill may have interrupted the exchange of the script folder, so this is finished
        // before anything is read.
        new FolderSwap(LuaConst.luaScriptDir).Finish();
        if (!Directory.Exists(LuaConst.luaScriptDir)) return 0;
        string[] files = Directory.GetFiles(LuaConst.luaScriptDir, "*.lua");
        string version = Assert.Single(files.Select(File.ReadAllText).Distinct());
        Assert.True(files.Length == Scripts, when);
        using var list = JsonDocument.Parse(File.ReadAllText(LuaConst.luaScriptDir + "lua64_files.json"));
        // Comparing digests finds a list that belongs to another version than the scripts beside
        // it.
        Assert.True(Array.TrueForAll(files, file => Digest.Matches(file, list.RootElement.GetProperty(Path.GetFileName(file)).GetProperty("md5").GetString()!)), when);
        return int.Parse(version);
    }
}
