using System.Globalization;
using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Engine.Platform;

/// <summary>Hardware and system information about the player's machine.</summary>
public static unsafe class Device
{
    private const int Unknown = -1;

    private static readonly Lazy<string> uniqueId = new(ReadOrCreateId);
    private static readonly Lazy<string> operatingSystem = new(static () => FirstValue("/etc/os-release", "PRETTY_NAME", '=') ?? RuntimeInformation.OSDescription);
    private static readonly Lazy<string> processor = new(static () => FirstValue("/proc/cpuinfo", "model name", ':') ?? RuntimeInformation.ProcessArchitecture.ToString());

    /// <summary>The model name that the manufacturer gave the machine; "PC" if unknown.</summary>
    public static string Model { get; } = ReadLine("/sys/class/dmi/id/product_name") ?? "PC";

    /// <summary>The host name.</summary>
    public static string Name => Environment.MachineName;

    public static string OperatingSystem => operatingSystem.Value;

    /// <summary>A random id created once for each installation. It reveals nothing about the machine or its owner.</summary>
    public static string UniqueId => uniqueId.Value;

    public static string Processor => processor.Value;

    public static int ProcessorCount => Environment.ProcessorCount;

    /// <summary>The current clock rate in megahertz, 0 if unknown.</summary>
    public static int ProcessorFrequency =>
        double.TryParse(FirstValue("/proc/cpuinfo", "cpu MHz", ':'), NumberStyles.Float, CultureInfo.InvariantCulture, out double frequency) ? (int)frequency : 0;

    /// <summary>The main memory in megabytes.</summary>
    public static int Memory => SDL_GetSystemRAM();

    /// <summary>The charge from 0 to 1, or -1 if unknown or without a battery.</summary>
    public static float BatteryLevel
    {
        get
        {
            int seconds, percent;
            SDL_GetPowerInfo(&seconds, &percent);
            return percent < 0 ? Unknown : percent / 100f;
        }
    }

    /// <summary>Returns the free space on the disk that holds a folder, in bytes.</summary>
    public static long FreeStorage(string folder) => new DriveInfo(Path.GetFullPath(folder)).AvailableFreeSpace;

    private static string ReadOrCreateId()
    {
        string path = Path.Combine(Folders.Lasting, "installation");
        if (ReadLine(path) is { Length: > 0 } id) return id;
        id = Guid.NewGuid().ToString("N");
        try
        {
            SafeFile.Write(path, System.Text.Encoding.UTF8.GetBytes(id));
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The installation id can't be saved, so it is only valid for this run: {exception.Message}");
        }

        return id;
    }

    private static string? ReadLine(string path)
    {
        try
        {
            return File.ReadLines(path).FirstOrDefault()?.Trim();
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    /// <summary>Returns the value of a key in a system file with lines like "key = value"; null if it is missing.</summary>
    private static string? FirstValue(string path, string key, char separator)
    {
        if (!File.Exists(path)) return null;
        string? line = File.ReadLines(path).FirstOrDefault(line => line.StartsWith(key, StringComparison.Ordinal));
        return line?[(line.IndexOf(separator) + 1)..].Trim(' ', '\t', '"');
    }
}
