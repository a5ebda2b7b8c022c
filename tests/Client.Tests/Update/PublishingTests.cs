using System.Diagnostics;
using System.IO.Compression;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using KX.Core;
using Patcher;
using UpdateServer;

namespace Client.Tests.Update;

/// <summary>
/// Publishes updates with the real tool and server, and installs them with the real program. Each version's script refuses to run with the
/// code of another.
/// </summary>
[Collection(typeof(PackedGames))]
public sealed class PublishingTests : IDisposable
{
    private const string Panel = "gui/prefabs/menu_panel.prefab.bundle", Title = "Entering the scene login";

    private readonly string folder = Directory.CreateTempSubdirectory("publishing-").FullName;
    private readonly string bin = Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../.."));
    private readonly FaultyUpdateServer server;
    private int version = 1;

    private string Settings => In("site/update.json");

    public PublishingTests(PackedGame packed)
    {
        packed.Use();
        TemporaryFolder.Copy(Folders.Packaged, In("game"));
        TemporaryFolder.Copy($"{bin}/Launcher/release", In("program"));
        server = new FaultyUpdateServer(Directory.CreateDirectory(In("site")).FullName);
    }

    public void Dispose()
    {
        server.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_published_edition_updates_scripts_bundles_and_code_at_the_next_start(bool isByKits)
    {
        if (isByKits) UseKits();
        MakePackage();
        CreateNextVersion();
        Assert.Contains("3 new", $"{Publish().Split("with 1 new").Length - 1} new");

        // The kits are part of the code that they replace, so this needs a restart.
        if (isByKits) Assert.Contains(LogTexts.CodeUpdateFinished, PlayUntil(LogTexts.CodeUpdateFinished));
        Assert.Equal(2, Play());
    }

    [Fact]
    public void Resources_published_ahead_are_downloaded_by_the_running_game_and_not_yet_used()
    {
        MakePackage();
        const string Bundle = "gui/prefabs/settings_panel.prefab.bundle";
        File.AppendAllText(In($"game/bundles/{Bundle}"), "#2");
        Record(Bundle, File.ReadAllBytes(In($"game/bundles/{Bundle}")));
        Assert.Contains("ahead of their release: 2", Publish("--ahead"));

        // The download begins with the scripts, but a busy machine may reach the title first, at which this test ends the game.
        Assert.Contains(Enumerable.Range(0, 5), _ => Play() == 1 && server.Requests.Any(static path => path.EndsWith(Bundle)));
        Assert.False(File.Exists(In($"data/bundles/{Bundle}")));
    }

    /// <param name="fault">What goes wrong with the second version.</param>
    /// <param name="played">The version that reaches the title screen at each of the next starts; 0 for none.</param>
    [Theory]
    [InlineData("slow", false, 2)]
    [InlineData("incomplete", false, 0, 2)]
    [InlineData("incomplete", true, 0, 0, 2)]
    [InlineData("interrupted", false, 0, 2)]
    [InlineData("dying", false, 1, 3)]
    [InlineData("dying", true, 0, 1, 0, 3)]
    [InlineData("faulty", false, 1, 3)]
    [InlineData("faulty", true, 0, 1, 0, 3)]
    [InlineData("switched off", false, 1)]
    [InlineData("mistyped", false, 1)]
    [InlineData("for another package", false, 1)]
    public void A_failed_update_never_leaves_code_scripts_and_bundles_of_different_versions(string fault, bool isByKits, params int[] played)
    {
        if (isByKits) UseKits();
        MakePackage();
        Assert.Equal(1, Play());
        CreateNextVersion();
        if (fault == "dying") ChangeCode("GlobalGenerator", "GlobalGeneratoR", Encoding.UTF8);
        if (fault == "faulty") WriteScript("nothing.here()");
        Publish();
        if (fault == "slow") server.Faults["code/files.json"] = FaultyUpdateServer.Fault.Late;
        if (fault == "mistyped") File.WriteAllText(Settings, File.ReadAllText(Settings).Replace(",", ""));
        if (fault == "switched off") SetSetting("enableUpdater", false);
        if (fault == "for another package") SetSetting("apkVersion", "9.0.0");
        string code = In(isByKits ? "site/kit/2598/STAB/Velmora/newvelmoraandroid" : "site/STAB/1/code/Client.dll");
        if (fault == "incomplete") File.Move(code, code + ".away");
        for (int start = 0; start < played.Length; start++)
        {
            int expected = played[start];
            // The next version works, and takes as many starts as the first one did.
            if (start > 0 && played[start - 1] == 1)
            {
                if (fault == "dying") ChangeCode("GlobalGeneratoR", "GlobalGenerator", Encoding.UTF8);
                CreateNextVersion();
                Publish();
            }

            if (fault == "interrupted" && expected == 0) PlayUntil(LogTexts.LoadingScripts);
            else Assert.Equal(expected, Play());
            if (fault == "incomplete" && start == 0) File.Move(code + ".away", code);
        }
    }

    /// <summary>Both packages have the same program and version numbers; only "buildVer" tells them apart.</summary>
    [Fact]
    public void A_package_gets_only_the_updates_of_its_own_build_from_a_shared_update_site()
    {
        MakePackage();
        CreateNextVersion();
        Publish();
        Assert.Equal(2, Play());
        File.WriteAllText(In("game/version.json"), File.ReadAllText(In("game/version.json")).Replace("\"buildVer\": \"1\"", "\"buildVer\": \"2\""));
        ChangeCode($"patch_{CodeOf(2)}", $"patch_{CodeOf(1)}");
        version = 1;
        MakePackage("second");
        Assert.Equal(2, Play());
        Directory.Move(In("players"), In("first"));
        Directory.Move(In("second"), In("players"));
        Assert.Equal(1, Play());
        CreateNextVersion();
        CreateNextVersion();
        Publish();
        Assert.Equal(3, Play());
    }

    /// <summary>A studio has tested updates, and then publishes the real game, whose editions are numbered from 1 again.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void After_a_reset_of_the_update_server_installed_games_keep_their_version_and_new_packages_are_updated(bool isByKits)
    {
        if (isByKits) UseKits();
        MakePackage();
        CreateNextVersion();
        Publish();
        if (isByKits) Assert.Equal(0, Play());
        Assert.Equal(2, Play());
        foreach (string folder in Directory.GetDirectories(In("site"))) Directory.Delete(folder, recursive: true);
        CreateNextVersion();
        MakePackage("second");
        for (int i = 0; i < 3; i++)
        {
            CreateNextVersion();
            Publish();
        }

        Assert.Equal(2, Play());
        Directory.Move(In("players"), In("first"));
        Directory.Move(In("second"), In("players"));
        if (isByKits) Assert.Equal(0, Play());
        Assert.Equal(6, Play());
    }

    [Fact]
    public void Publishing_refuses_unusable_editions_and_leaves_the_site_unchanged()
    {
        MakePackage();
        string before = Read();
        CreateNextVersion();
        Assert.Contains("can only decline resources", Publish("--ask"));
        Assert.Contains("don't reach", Publish(address: "http://127.0.0.1:9/"));
        using (var moved = new FaultyUpdateServer(In("site")))
        {
            server.Faults["reached.txt"] = FaultyUpdateServer.Fault.Missing;
            Assert.Contains($"Players of the build 1 ask for updates at {server.Address}", Publish(address: moved.Address));
        }

        using (Site.Lock(In("site"))) Assert.Contains("Another process is publishing", Publish());
        File.WriteAllText(In("game.mistakes"), "scripts/main.lua:2: unexpected symbol");
        Assert.Contains("main.lua:2", Publish());
        File.Delete(In("game.mistakes"));
        SetSetting("androidMainUrl", "http://updates.example/");
        Assert.Contains("Only this machine reaches", Publish());
        SetSetting("androidMainUrl", server.Address);
        SetSetting("apkVersion", "4.1.0");
        Assert.Contains("offers the package 4.1.0", Publish());
        SetSetting("apkVersion", "");
        AddPatch(isSigned: false);
        Assert.Contains("was not signed with this key", Publish());
        AddPatch(isSigned: true);
        ChangeCode("IDMAP0_", "IDMAP1_", Encoding.UTF8);
        Assert.Contains("is for other code", Publish());
        ChangeCode("IDMAP1_", "IDMAP0_", Encoding.UTF8);
        string engine = In("program/client/Engine.dll");
        File.AppendAllText(engine, "+");
        Assert.Contains("Engine.dll has changed", Publish());
        File.Copy(In("program/Engine.dll"), engine, overwrite: true);
        File.AppendAllText(In("program/Engine.dll"), "+");
        Assert.Contains("is not the one in its folder client", Publish());
        File.Copy(engine, In("program/Engine.dll"), overwrite: true);
        string settings = File.ReadAllText(Settings);
        File.WriteAllText(Settings, settings.Replace(",", ""));
        Assert.Contains("update.json can't be read", Publish());
        File.WriteAllText(Settings, settings);
        Assert.Equal(before, Read());
        Assert.Contains("Scripts: 2", Publish());

        // Players who have the patch would keep it, and others would never get it.
        Record("remendo/patches.txt.bundle", null);
        Assert.Contains("An empty game/Remendo/Patches.txt", Publish());
        AddPatch(isSigned: true);

        // Another machine has the key, but not the record of what was published.
        File.Move(In("published.json"), In("elsewhere.json"));
        Assert.Contains("it is unknown whether players have a newer one", Publish());
        File.Move(In("elsewhere.json"), In("published.json"));

        // Editions would be numbered from 1 again, which players have with other content.
        Directory.Delete(In("site/STAB"), recursive: true);
        Assert.Contains("Players have edition 2", Publish());

        // A new package for another address begins a new history, which may then be published at the first address, too.
        using var other = new FaultyUpdateServer(In("site"));
        Assert.Contains("recorded", Run("package", other.Address, In("client_settings.json")));
        CreateNextVersion();
        Assert.Contains("Scripts: 2", Publish());

        string Read() => string.Join('\n', Directory.EnumerateFiles(In("site"), "*", SearchOption.AllDirectories).Where(static file => !file.EndsWith("update.json")).Order().Select(static file => $"{file} {File.GetLastWriteTimeUtc(file).Ticks}"));
    }

    private void UseKits()
    {
        File.WriteAllText(In("game/surgel.txt"), "");
        File.WriteAllText(In("game/surgel_torrin_config.json"), $$"""
            { "": { "surgel_ChannelId": 2597, "surgel_url": "{{server.Address}}", "torrin_ChannelId": 2598, "torrin_url": "{{server.Address}}" } }
            """);
    }

    // ---- The publisher ---------------------------------------------------------------------------------------

    private void MakePackage(string name = "players")
    {
        WriteScript();
        WritePanel();
        File.WriteAllText(In("client_settings.json"), "{}");
        Assert.Contains("recorded", Run("package", server.Address, In("client_settings.json")));
        Directory.Move(In("program/game"), In(name));
    }

    private string Publish(string? option = null, string? address = null) => Run("publish", address ?? server.Address.TrimEnd('/'), option is null ? [] : [option]);

    /// <summary>Runs the publishing tool, and returns its output.</summary>
    private string Run(string command, string address, params string[] options)
    {
        var start = Prepare($"{bin}/UpdateServer/release/UpdateServer.dll", [command, In("game"), In("program"), In("site"), In("private.pem"), address, .. options]);
        (start.RedirectStandardOutput, start.RedirectStandardError) = (true, true);
        using var process = Process.Start(start)!;
        var error = process.StandardError.ReadToEndAsync();
        string output = process.StandardOutput.ReadToEnd() + error.Result;
        process.WaitForExit();
        return output;
    }

    /// <summary>Changes main.lua, a panel and a text in the code to those of the next version.</summary>
    private void CreateNextVersion()
    {
        string before = CodeOf(version++);
        ChangeCode($"patch_{before}", $"patch_{CodeOf(version)}");
        WriteScript();
        WritePanel();
    }

    private void WritePanel()
    {
        File.AppendAllText(In($"game/bundles/{Panel}"), $"#{version}");
        Record(Panel, File.ReadAllBytes(In($"game/bundles/{Panel}")));
    }

    /// <summary>Updates the entry of a bundle in the packed game's list of files. Null content removes the entry.</summary>
    private void Record(string bundle, byte[]? content)
    {
        string list = In("game/res_files.json");
        var records = FileRecords.Read(list);
        records.Remove(bundle);
        if (content is not null) records.Add(bundle, content);
        File.WriteAllBytes(list, records.ToJson());
    }

    private static string CodeOf(int version) => version == 1 ? "info" : $"in{version:00}";

    /// <summary>Writes a main.lua that raises an error if the code has another version than the scripts.</summary>
    /// <param name="error">A first statement that makes it fail in any case.</param>
    private void WriteScript(string error = "")
    {
        using var scripts = ZipFile.Open(In("game/lua64.zip"), ZipArchiveMode.Update);
        string main;
        using (var reader = new StreamReader(scripts.GetEntry("main.lua")!.Open())) main = reader.ReadToEnd().Split("--#")[0];
        scripts.GetEntry("main.lua")!.Delete();
        using var writer = new StreamWriter(scripts.CreateEntry("main.lua").Open());
        writer.Write($$"""
            {{main}}--#{{version}}
            local start = main
            function main()
              {{error}}
              assert(KX.AppFacade.resManager.handler.patchInfoPath:find 'patch_{{CodeOf(version)}}', 'the code is of another version')
              start()
            end
            """);
    }

    private void ChangeCode(string before, string after, Encoding? encoding = null)
    {
        encoding ??= Encoding.Unicode;
        string file = In("program/client/Client.dll");
        byte[] code = File.ReadAllBytes(file);
        encoding.GetBytes(after).CopyTo(code, code.AsSpan().IndexOf(encoding.GetBytes(before)));
        File.WriteAllBytes(file, code);
    }

    /// <summary>Adds an empty method patch for the package's code to the resources.</summary>
    /// <param name="isSigned">Whether it is signed with the publisher's key, not with another one.</param>
    private void AddPatch(bool isSigned)
    {
        var patch = new MemoryStream();
        string code = typeof(LogTexts).Assembly.Location;
        PatchMaker.Make(code, code, patch);
        using var key = isSigned ? PublisherKey.Load(In("private.pem")) : ECDsa.Create(ECCurve.NamedCurves.nistP256);
        patch.Write(key.SignData(patch.ToArray(), HashAlgorithmName.SHA256));
        Directory.CreateDirectory(In("game/bundles/remendo"));
        StartTests.WriteText(In("game/bundles/remendo/patches.txt.bundle"), "remendo/patches.txt", "Client"u8.ToArray());
        Record("remendo/patches.txt.bundle", File.ReadAllBytes(In("game/bundles/remendo/patches.txt.bundle")));
        StartTests.WriteText(In("game/bundles/remendo/client.patch.bytes.bundle"), "remendo/client.patch.bytes", patch.ToArray());
    }

    /// <summary>Sets a value in the configuration of the update server.</summary>
    private void SetSetting(string name, JsonNode value)
    {
        var settings = JsonNode.Parse(File.ReadAllText(Settings))!;
        settings[name] = value;
        File.WriteAllText(Settings, settings.ToJsonString());
    }

    // ---- The player ------------------------------------------------------------------------------------------

    /// <summary>Starts the game, and returns the version that reaches the title screen; 0 if it ends, restarts or asks the player before.</summary>
    private int Play()
    {
        if (!PlayUntil(Title, "Client.dll did not arrive", "newvelmoraandroid did not arrive", LogTexts.CodeUpdateFinished).Contains(Title)) return 0;
        int played = int.Parse(File.ReadAllText(In("data/STAB/lua/main.lua")).Split("--#")[1].Split('\n')[0]);
        string panel = Array.Find([In($"data/bundles/{Panel}"), In($"data/STAB/bundles/{Panel}")], File.Exists) ?? In($"players/bundles/{Panel}");
        Assert.EndsWith($"#{played}", File.ReadAllText(panel));
        return played;
    }

    /// <summary>Runs the game until it ends or logs one of these texts. Then ends it, and returns its log.</summary>
    private string PlayUntil(params string[] words)
    {
        var start = Prepare($"{bin}/Launcher/release/{GameProgram.Name}.dll", "--headless", "--size", "64x64");
        start.RedirectStandardError = true;
        using var game = Process.Start(start)!;
        using var patience = new Timer(_ => game.Kill(), null, TimeSpan.FromMinutes(5), Timeout.InfiniteTimeSpan);
        var said = new StringBuilder();
        while (game.StandardError.ReadLine() is { } line)
        {
            said.AppendLine(line);
            if (Array.Exists(words, line.Contains)) break;
        }

        game.Kill();
        game.WaitForExit();
        if (Environment.GetEnvironmentVariable("SAY") is not null) Console.Error.WriteLine(said);
        return said.ToString();
    }

    private ProcessStartInfo Prepare(string program, params string[] arguments)
    {
        var start = new ProcessStartInfo("dotnet", [program, .. arguments]);
        (start.Environment["VELMORA_DATA"], start.Environment["VELMORA_CACHE"], start.Environment["VELMORA_FILES"]) = (In("data"), In("cache"), In("players"));
        return start;
    }

    private string In(string path) => Path.Combine(folder, path);
}
