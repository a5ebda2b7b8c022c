/*
 * Starts the built program as a separate process and checks its exit code, its error output and
 * the log in its data folder. Run does this for the tests that need a whole start; others call the
 * tested classes directly in the test process. Each test has its own temporary folder, which Run
 * passes to the program for both data and cache.
 */
using System.Diagnostics;
using System.Reflection;

namespace Startup.Tests;

public sealed class LaunchTests : IDisposable
{
    /// <summary>
    /// The path of the program is stored in the metadata of this assembly; Single throws unless
    /// there is exactly one such entry.
    /// </summary>
    private static readonly string program = typeof(LaunchTests).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>().Single(entry => entry.Key == "Program").Value!;

    private readonly string ownFolder = Directory.CreateTempSubdirectory("startup-tests-").FullName;
    /// <summary>
    /// The folder that the program gets. One test points it at /sys, so Dispose deletes ownFolder
    /// instead.
    /// </summary>
    private string folder;

    public LaunchTests() => folder = ownFolder;

    public void Dispose() => TemporaryFolder.Delete(ownFolder);

    [Fact]
    public void The_launcher_loads_and_runs_the_game()
    {
        var (exitCode, output) = Run("--headless", "--frames", "3", "--size", "64x64");
        Assert.True(exitCode == 0, output);
        Assert.Contains("managers are up", File.ReadAllText(Path.Combine(folder, "log.txt")));
    }

    [Fact]
    public void The_log_has_the_reason_for_quitting_and_whether_the_last_run_crashed()
    {
        // A client that crashes or is killed leaves this file with a length of 1.
        File.WriteAllText(Path.Combine(folder, "running"), " ");
        string log = Play();
        Assert.Contains("The last run crashed or was killed", log);
        Assert.Contains("The game quits: the number of frames in --frames has run", log);
        // The first run ended normally, so the second one finds no trace of a crash. The log must
        // also start anew, or the line from the first run would still be in it.
        Assert.DoesNotContain("The last run", Play());

        string Play()
        {
            Run("--headless", "--frames", "3", "--size", "64x64");
            return File.ReadAllText(Path.Combine(folder, "log.txt"));
        }
    }

    [Fact]
    public void Invalid_command_line_options_end_the_program_with_an_error()
    {
        var (exitCode, output) = Run("--frames", "many");
        Assert.Equal((2, "\"many\" is not a valid number here; write it like --frames 600"), (exitCode, output.Trim()));
    }

    [Fact]
    public void A_locked_or_read_only_data_folder_is_reported()
    {
        // Holds the file without sharing it, as a running client would, for the length of this one
        // start.
        using (new FileStream(Path.Combine(folder, "running"), FileMode.Create, FileAccess.Write, FileShare.None))
            Assert.Contains("runs already", Run("--headless").Output);

        // On Linux, not even root can create files in /sys.
        folder = "/sys";
        Assert.Contains("must be able to write into /sys", Run("--headless").Output);
    }

    [Fact]
    public void A_missing_or_damaged_game_assembly_is_reported_with_its_path()
    {
        string file = Path.Combine(folder, "Client.dll");
        Assert.Contains($"there is no {file}", Assert.Throws<PlatformException>(() => GameAssembly.Load(folder)).Message);
        File.WriteAllText(file, "half a downlo");
        Assert.Contains($"{file} is damaged", Assert.Throws<PlatformException>(() => GameAssembly.Load(folder)).Message);
    }

    [Fact]
    public void The_splash_screen_lasts_two_seconds_even_when_the_time_scale_is_0()
    {
        var splash = new GameObject("splash").AddComponent<SplashVideo>();
        Time.TimeScale = 0;
        // Checks at 1.9 and 2.1 seconds, since adding 0.1 twenty times may not give exactly 2.
        for (int i = 0; i < 19; i++) GameLoop.RunFrame(0.1);
        Assert.False(splash.IsOver);
        for (int i = 0; i < 2; i++) GameLoop.RunFrame(0.1);
        Assert.True(splash.IsOver);
        Time.TimeScale = 1;
        EngineObject.Destroy(splash.GameObject);
    }

    /// <summary>
    /// The diagonal has about 2203 pixels, which makes 6.9 inches at 320 dots per inch and 7.3 at
    /// 300. A density of 0 gives no usable size and must not count as a tablet.
    /// </summary>
    [Theory]
    [InlineData(320, false)]
    [InlineData(300, true)]
    [InlineData(0, false)]
    public void A_device_counts_as_a_tablet_from_a_screen_size_of_7_inches(float dotsPerInch, bool isTablet) => Assert.Equal(isTablet, SplashVideo.IsTablet(1920, 1080, dotsPerInch));

    /// <summary>Fails if native libraries for other operating systems are copied, which once made the program a gigabyte large.</summary>
    [Fact]
    public void The_built_program_is_smaller_than_100_megabytes()
    {
        var files = new FileInfo(program).Directory!.GetFiles("*", SearchOption.AllDirectories);
        var largest = files.OrderByDescending(file => file.Length).Take(5).Select(file => $"{file.Length >> 20} MB {file.FullName}");
        Assert.True(files.Sum(file => file.Length) < 100_000_000, string.Join('\n', largest.Prepend("What an older build left behind goes with the folder artifacts.")));
    }

    private (int ExitCode, string Output) Run(params string[] arguments)
    {
        var start = new ProcessStartInfo("dotnet", [program, .. arguments]) { RedirectStandardError = true };
        start.Environment["VELMORA_DATA"] = folder;
        start.Environment["VELMORA_CACHE"] = folder;
        using var process = Process.Start(start)!;
        // Reads to the end before waiting: a program that fills the pipe would otherwise block and
        // never exit.
        string output = process.StandardError.ReadToEnd();
        process.WaitForExit();
        return (process.ExitCode, output);
    }
}
