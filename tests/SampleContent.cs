using System.Diagnostics;

namespace Velmora.Tests;

/// <summary>The sample game, packed as for players and shared by all tests. It is kept between runs, so that only changes are packed.</summary>
public static class SampleContent
{
    private static readonly string artifacts = Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../../.."));

    /// <summary>Packs what has changed, and returns the folder. Tests must not write to it.</summary>
    public static string Pack()
    {
        string folder = Directory.CreateDirectory(Path.Combine(artifacts, "tests", "game")).FullName;
        using var turn = Lock($"{folder}.packing");
        using var packer = Process.Start("dotnet", [$"{artifacts}/bin/Packer/release/Packer.dll", $"{artifacts}/../game", folder]);
        packer.WaitForExit();
        Assert.Equal(0, packer.ExitCode);
        return folder;
    }

    /// <summary>Locks the folder until the result is disposed of, since tests in other processes may pack at the same time.</summary>
    /// <param name="file">The lock file.</param>
    private static FileStream Lock(string file)
    {
        for (long end = Environment.TickCount64 + 600_000; ; Thread.Sleep(50))
        {
            try
            {
                return new FileStream(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException) when (Environment.TickCount64 < end)
            {
            }
        }
    }
}
