using System.Globalization;

namespace UpdateServer;

/// <summary>The maximum of files that this process can open. Network connections count, too.</summary>
internal static class FileDescriptorLimit
{
    private const string Limits = "/proc/self/limits", Line = "Max open files";

    /// <summary>The number of files that are reserved for the server itself, such as the libraries that it loads.</summary>
    private const int Reserved = 180;

    /// <summary>The maximum number of files that this process can open; null if the system doesn't report it.</summary>
    public static int? Max { get; } =
        File.Exists(Limits) && File.ReadLines(Limits).FirstOrDefault(static text => text.StartsWith(Line, StringComparison.Ordinal)) is { } line
        && int.TryParse(line[Line.Length..].TrimStart().Split(' ')[0], CultureInfo.InvariantCulture, out int most) ? most : null;

    /// <summary>The number of files that can be used for connections, at least two; null if the system doesn't report its limit.</summary>
    public static int? Available => Max is { } most ? Math.Max(2, most - Reserved) : null;
}
