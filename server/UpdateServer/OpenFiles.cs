using System.Globalization;

namespace UpdateServer;

/// <summary>How many files the system lets this program open. Connections are files, too.</summary>
internal static class OpenFiles
{
    private const string Limits = "/proc/self/limits", Line = "Max open files";

    /// <summary>So many a server opens for itself: one that has none left fails at the first library that it needs.</summary>
    private const int Own = 180;

    /// <summary>Null where the system doesn't say.</summary>
    public static int? Most { get; } =
        File.Exists(Limits) && File.ReadLines(Limits).FirstOrDefault(static text => text.StartsWith(Line, StringComparison.Ordinal)) is { } line
        && int.TryParse(line[Line.Length..].TrimStart().Split(' ')[0], CultureInfo.InvariantCulture, out int most) ? most : null;

    /// <summary>What is left for those who connect, at least two.</summary>
    public static int? Left => Most is { } most ? Math.Max(2, most - Own) : null;
}
