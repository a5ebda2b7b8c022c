/*
 * Packs the game's sources into a temporary folder, starts the launcher on the result and checks
 * three pixels of the screenshot that it leaves. Both programs go through Run, whose environment
 * points them to that same folder, so the packer must finish first.
 */
using System.Diagnostics;
using Engine.Graphics;

namespace Play.Tests;

/// <summary>Opens the packed sample game as players do, without a display, and looks at its picture.</summary>
public sealed class OpeningTests : IDisposable
{
    /// <summary>
    /// Two levels up from the test's own output, for example from bin/Play.Tests/release to bin,
    /// where the other programs lie too.
    /// </summary>
    private static readonly string bin = Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../.."));

    private readonly string folder = Directory.CreateTempSubdirectory("velmora-play-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void The_login_screen_shows_the_valley()
    {
        string sources = Path.GetFullPath(Path.Combine(bin, "../../game")), shot = Path.Combine(folder, "shot.png");
        Assert.Contains("files packed", Run($"{bin}/Packer/release/Packer.dll", sources, $"{folder}/game", $"{bin}/Client/release"));
        string log = Run($"{bin}/Launcher/release/Velmora.dll", "--headless", "--frames", "200", "--size", "334x188", "--shot", shot);
        Assert.DoesNotContain("compile", log);

        var picture = Texture2D.Decode(File.ReadAllBytes(shot))!;
        // The roof is the point that GameFlowTests uses, at half the size: 464 / 2 = 232 and 208 /
        // 2 = 104.
        Color sky = picture.GetPixel(160, 180), road = picture.GetPixel(110, 12), roof = picture.GetPixel(232, 104);
        Assert.True(sky.B > sky.G && sky.G > sky.R, $"sky {sky}");
        Assert.True(road.R > road.G && road.G > road.B, $"road {road}");
        Assert.True(roof.R > roof.G * 1.4f && roof.R > roof.B * 1.4f, $"roof {roof}");
    }

    /// <summary>Runs a program of the game, and answers all that it said.</summary>
    private string Run(string program, params string[] arguments)
    {
        var start = new ProcessStartInfo("dotnet", [program, .. arguments]) { RedirectStandardOutput = true, RedirectStandardError = true };
        (start.Environment["VELMORA_DATA"], start.Environment["VELMORA_CACHE"], start.Environment["VELMORA_FILES"]) = (folder, folder, $"{folder}/game");
        using var process = Process.Start(start)!;
        // Errors are read in the background while the output is read below. Read one after the
        // other, a full error pipe would stop the program, and both sides would wait forever.
        var complaints = process.StandardError.ReadToEndAsync();
        string output = process.StandardOutput.ReadToEnd() + complaints.Result;
        process.WaitForExit();
        Assert.True(process.ExitCode == 0, output);
        return output;
    }
}
