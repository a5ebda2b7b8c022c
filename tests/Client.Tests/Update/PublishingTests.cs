using System.Diagnostics;
using System.IO.Compression;
using System.Text;
using Client.Tests.Core;
using KX.Core;
using UpdateServer;

namespace Client.Tests.Update;

/// <summary>A publisher's evening, with the real tool, the real server and the real program.</summary>
[Collection(typeof(PackedGames))]
public sealed class PublishingTests : IDisposable
{
    private const string Panel = "gui/prefabs/menu_panel.prefab.bundle";

    private readonly string folder = Directory.CreateTempSubdirectory("publishing-").FullName;
    private readonly string bin = Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../.."));
    private readonly TroubledServer server;

    public PublishingTests(PackedGame packed)
    {
        packed.Use();
        TemporaryFolder.Copy(Folders.Packaged, In("game"));
        TemporaryFolder.Copy($"{bin}/Launcher/release", In("program"));
        server = new TroubledServer(Directory.CreateDirectory(In("site")).FullName);
    }

    public void Dispose()
    {
        server.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    [Theory]
    [InlineData(false, "data/bundles")]
    [InlineData(true, "data/STAB/bundles")]
    public void One_command_brings_a_changed_script_panel_and_line_of_code_to_the_next_start(bool isByKits, string bundles)
    {
        if (isByKits) HaveKitsUpdate();
        Assert.Contains("noted", Publish());
        File.Copy(In("publisher.pem"), In("game/publisher.pem"));
        File.WriteAllText(In("game/update.txt"), server.Address);
        TemporaryFolder.Copy(In("game"), In("players"));

        using (var scripts = ZipFile.Open(In("game/lua64.zip"), ZipArchiveMode.Update))
        using (var writer = new StreamWriter(scripts.CreateEntry("core/news.lua").Open()))
            writer.Write("return 1");
        ChangePanel();
        ChangeCode("managers are up", "MANAGERS are up");
        Assert.Contains("3 new", $"{Publish().Split("with 1 new").Length - 1} new");

        // The kits are part of the code that they replace, so that needs a start of its own.
        if (isByKits) PlayUntil(LogTexts.NewCodeIsThere);
        Assert.Contains("MANAGERS are up", PlayUntil("Entering the scene login"));
        Assert.True(File.Exists(In("data/STAB/lua/core/news.lua")));
        Assert.Equal(File.ReadAllBytes(In($"game/bundles/{Panel}")), File.ReadAllBytes(In($"{bundles}/{Panel}")));
    }

    private void HaveKitsUpdate()
    {
        File.WriteAllText(In("game/surgel.txt"), "");
        File.WriteAllText(In("game/surgel_torrin_config.json"), $$"""
            { "": { "surgel_ChannelId": 2597, "surgel_url": "{{server.Address}}", "torrin_ChannelId": 2598, "torrin_url": "{{server.Address}}" } }
            """);
    }

    private string Publish() => Run($"{bin}/UpdateServer/release/UpdateServer.dll", "publish", In("game"), In("program"), In("site"), In("private.pem"), server.Address.TrimEnd('/'));

    /// <summary>Plays until the game has said something, and gives all that it said.</summary>
    private string PlayUntil(string words)
    {
        var start = Prepare($"{bin}/Launcher/release/Velmora.dll", "--headless", "--size", "64x64");
        start.RedirectStandardError = true;
        using var game = Process.Start(start)!;
        using var patience = new Timer(_ => game.Kill(), null, TimeSpan.FromMinutes(5), Timeout.InfiniteTimeSpan);
        var said = new StringBuilder();
        string? line;
        while ((line = game.StandardError.ReadLine())?.Contains(words) == false) said.AppendLine(line);
        Assert.True(line is not null, $"\"{words}\" was never said:\n{said}");
        game.Kill();
        game.WaitForExit();
        return said.ToString();
    }

    private string Run(string program, params string[] arguments)
    {
        var start = Prepare(program, arguments);
        start.RedirectStandardOutput = true;
        using var process = Process.Start(start)!;
        string output = process.StandardOutput.ReadToEnd();
        process.WaitForExit();
        Assert.True(process.ExitCode == 0, output);
        return output;
    }

    private ProcessStartInfo Prepare(string program, params string[] arguments)
    {
        var start = new ProcessStartInfo("dotnet", [program, .. arguments]);
        (start.Environment["VELMORA_DATA"], start.Environment["VELMORA_CACHE"], start.Environment["VELMORA_FILES"]) = (In("data"), In("cache"), In("players"));
        return start;
    }

    private void ChangePanel()
    {
        string file = In($"game/bundles/{Panel}"), list = In("game/res_files.json");
        byte[] content = [.. File.ReadAllBytes(file), 0];
        File.WriteAllBytes(file, content);
        var records = FileRecords.Read(list);
        records.Add(Panel, content);
        File.WriteAllBytes(list, records.ToJson());
    }

    private void ChangeCode(string before, string after)
    {
        string file = In("program/client/Client.dll");
        byte[] code = File.ReadAllBytes(file);
        Encoding.Unicode.GetBytes(after).CopyTo(code, code.AsSpan().IndexOf(Encoding.Unicode.GetBytes(before)));
        File.WriteAllBytes(file, code);
    }

    private string In(string path) => Path.Combine(folder, path);
}
