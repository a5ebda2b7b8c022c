/*
 * Builds a temporary copy of the source tree with one wrong entry in fights.json, runs the real
 * play script in it, and expects an error message and exit code 1. Tools and binaries are linked,
 * not copied, and empty stamp files stand for finished build steps.
 */
using System.Diagnostics;

namespace Play.Tests;

/// <summary>The checks of "./play" before the game opens.</summary>
public sealed class StartTests
{
    [Fact]
    public void The_play_script_refuses_to_start_with_an_invalid_game_configuration()
    {
        using var folder = new TemporaryFolder();
        string sources = Path.GetFullPath(Path.Combine(SampleGame.Artifacts, "..")), numbers = Path.Combine(sources, "game/scripts/cfg");
        // Adds an item that doesn't exist to each loot table in the text. The creeper's table is
        // the one that the expected message names.
        folder.Write("game/scripts/cfg/fights.json", File.ReadAllText(Path.Combine(numbers, "fights.json")).Replace("\"loot\": {", "\"loot\": { \"toad_stone\": 1,", StringComparison.Ordinal));
        File.Copy(Path.Combine(numbers, "evening.json"), Path.Combine(folder.Path, "game/scripts/cfg/evening.json"));
        File.Copy(Path.Combine(sources, "game/name.json"), Path.Combine(folder.Path, "game/name.json"));
        File.Copy(Path.Combine(sources, "play"), Path.Combine(folder.Path, "play"));
        File.CreateSymbolicLink(Path.Combine(folder.Path, "tools"), Path.Combine(sources, "tools"));
        // Marks everything as built and packed.
        foreach (string stamp in (string[])["built", "servers", "recipes", "packed", "game/land/valley.heights"]) folder.Write($"artifacts/{stamp}", "");
        File.CreateSymbolicLink(Path.Combine(folder.Path, "artifacts/bin"), Path.Combine(SampleGame.Artifacts, "bin"));

        var start = new ProcessStartInfo(Path.Combine(folder.Path, "play"), ["--headless", "--frames", "1"]) { RedirectStandardError = true };
        start.Environment["VELMORA_DATA"] = folder.Path;
        using var play = Process.Start(start)!;
        // Reads to the end before waiting for the exit, since a full pipe would block the script
        // and the wait would never end.
        Assert.Contains("fights.json: creatures.creeper.loot: there is no item toad_stone.", play.StandardError.ReadToEnd());
        play.WaitForExit();
        Assert.Equal(1, play.ExitCode);
    }
}
