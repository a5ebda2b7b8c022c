using System.Diagnostics;
using KX.Const;
using KX.Manager;
using Startup;
using UpdateServer;

namespace Client.Tests.Update;

/// <summary>Kills the game while it updates, and the publishing tool while it publishes. UPDATE_KILLS in the environment sets how often.</summary>
public sealed class UpdateCrashTests
{
    private const string FolderVariable = "UPDATE_KILL_FOLDER";
    private const int Scripts = 60;
    private const int Bundles = 20;

    /// <summary>Checked by a start that can't download missing files, and so needs a complete version on the disk.</summary>
    [Fact]
    public void A_killed_update_leaves_code_scripts_and_resources_of_one_version()
    {
        int kills = int.Parse(Environment.GetEnvironmentVariable("UPDATE_KILLS") ?? "4");
        using var game = new UpdatedGame();
        int newest = 1, last = 1, seed = Environment.TickCount;
        var random = new Random(seed);
        game.Package(Version("lua", Scripts, 1));
        game.PackageBundles(Version("bundle", Bundles, 1));
        Publish();
        for (int i = 0; i < kills; i++)
        {
            RunAndKill(random.Next(1200));
            string when = $"seed {seed}, kill {i}, newest {newest}";
            int installed = StartWithoutUpdates(when);
            Assert.True(installed == newest || installed == last, $"{installed}, {when}");
            last = installed;
            if (installed == newest || Edition.IsExcluded(newest)) Publish();
        }

        // An edition is excluded if its start was killed twice before the title screen, so a newer one is published at the end.
        Publish();
        Assert.True(Start());
        Assert.Equal(newest, StartWithoutUpdates("the last start"));

        void Publish()
        {
            newest++;
            game.ChangeScripts(Version("lua", Scripts, newest));
            game.ChangeCode($"{newest}");
            game.PublishBundles(PatchTime.Login, Version("bundle", Bundles, newest));
        }

        // Whether the game reaches the title screen, after at most one restart to update or roll back its code.
        bool Start() => game.Start() || game.Start();

        int StartWithoutUpdates(string when)
        {
            string terms = Path.Combine(Folders.Lasting, "update_temp.json");
            File.WriteAllText(terms, """{ "enableUpdater": false }""");
            Assert.True(Start(), when);
            File.Delete(terms);
            return InstalledVersion(game, when);
        }
    }

    [Fact]
    public void A_new_player_gets_a_complete_edition_after_a_killed_publishing()
    {
        int kills = int.Parse(Environment.GetEnvironmentVariable("UPDATE_KILLS") ?? "4"), seed = Environment.TickCount;
        var random = new Random(seed);
        using var game = new UpdatedGame();
        game.Package(Version("lua", Scripts, 1));
        game.PackageBundles(Version("bundle", Bundles, 1));
        int last = 2;
        Change(last);
        game.PublishBundles(PatchTime.Login, Version("bundle", Bundles, last));
        for (int newest = 3; newest < 3 + kills; newest++)
        {
            Change(newest);
            game.ChangeBundles(Version("bundle", Bundles, newest));
            using (var tool = Process.Start("dotnet", [Path.Combine(AppContext.BaseDirectory, "../../UpdateServer/release/UpdateServer.dll"), .. game.PrepareToolArguments()]))
            {
                if (tool.WaitForExit(random.Next(300, 1500))) Assert.Equal(0, tool.ExitCode);
                else tool.Kill();
                tool.WaitForExit();
            }

            string when = $"seed {seed}, {newest} after {last}";
            UpdatedGame.DeleteInstallation();
            Assert.True(game.Start() || game.Start(), when);
            int installed = InstalledVersion(game, when);
            Assert.True(installed == newest || installed == last, $"{installed}, {when}");
            last = installed;
        }

        void Change(int version)
        {
            game.ChangeScripts(Version("lua", Scripts, version));
            game.ChangeCode($"{version}");
        }
    }

    /// <summary>Runs an update in a process of its own, which another test kills. It is not a test by itself.</summary>
    [Fact(Explicit = true)]
    public void Helper_process_that_updates_until_another_test_kills_it()
    {
        string folder = Environment.GetEnvironmentVariable(FolderVariable)!;
        using var game = new TemporaryGame();
        (Folders.Lasting, Folders.Cache, Folders.Packaged) = (folder, Path.Combine(folder, "cache"), Path.Combine(folder, "packaged"));
        game.Add<AsyncRequestManager>();
        File.WriteAllText(Path.Combine(folder, "begun"), "");
        UpdatedGame.Start(new ResourcesManagerHandler());
    }

    /// <summary>Returns the installed version, which has to be the same for code, scripts and bundles.</summary>
    private static int InstalledVersion(UpdatedGame game, string when)
    {
        string code = GameCode.FindNewest() == GameCode.Downloaded ? File.ReadAllText(Path.Combine(GameCode.Downloaded, "game.dll")) : "1";
        string[] versions = [code, .. Enumerable.Range(0, Scripts).Select(static i => Read($"{LuaConst.luaScriptDir}s{i}.lua")), .. Enumerable.Range(0, Bundles).Select(i => game.Read($"s{i}.bundle") ?? "none")];
        Assert.True(versions.Distinct().Count() == 1, $"{string.Join(' ', versions)}, {when}");
        return int.Parse(code);

        static string Read(string file) => File.Exists(file) ? File.ReadAllText(file) : "none";
    }

    private static (string, string)[] Version(string kind, int count, int number) => [.. Enumerable.Range(0, count).Select(i => ($"s{i}.{kind}", $"{number}"))];

    private static void RunAndKill(int milliseconds)
    {
        string begun = Path.Combine(Folders.Lasting, "begun");
        File.Delete(begun);
        string method = $"{typeof(UpdateCrashTests).FullName}.{nameof(Helper_process_that_updates_until_another_test_kills_it)}";
        var start = new ProcessStartInfo("dotnet", [typeof(UpdateCrashTests).Assembly.Location, "-explicit", "only", "-method", method])
        {
            RedirectStandardOutput = true,
            // A killed process can't delete its files. They are deleted with the folder of this test.
            Environment = { [FolderVariable] = Folders.Lasting, ["TMPDIR"] = Folders.Lasting },
        };
        using var program = Process.Start(start)!;
        program.OutputDataReceived += static (_, _) => { };
        program.BeginOutputReadLine();
        Assert.True(SpinWait.SpinUntil(() => File.Exists(begun) || program.HasExited, 120_000) && File.Exists(begun));
        Thread.Sleep(milliseconds);
        program.Kill();
        program.WaitForExit();
    }
}
