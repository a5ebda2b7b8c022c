using System.Diagnostics.CodeAnalysis;

namespace Engine.Platform;

/// <summary>The one door to files for scripts, which come from a server.</summary>
/// <remarks>
/// They write below <see cref="Folders.Lasting"/> and <see cref="Folders.Cache"/>, and read there and among the packaged files.
/// What lies right in one of these folders is the program's own (settings, keys, what it noted), and so are the
/// <see cref="Closed"/> folders. A path without a root begins in the lasting folder.
/// </remarks>
public static class ScriptPath
{
    /// <summary>Names of folders right in one of these that scripts can't reach: those of code, scripts and records. Also meant are those beside them that have an ending.</summary>
    public static IReadOnlyCollection<string> Closed { get; set; } = [];

    /// <summary>Names of folders, wherever they lie, in which scripts can read but not write.</summary>
    public static IReadOnlyCollection<string> Fixed { get; set; } = [];

    /// <summary>Gives the file that a script may write, or the folder in which it may write files.</summary>
    /// <exception cref="UnauthorizedAccessException">It is none of theirs.</exception>
    public static string ToWrite(string path) =>
        TryFind(path, out string? found, Folders.Lasting, Folders.Cache) && !PartsOf(found).Any(static part => Fixed.Contains(part, StringComparer.OrdinalIgnoreCase))
            ? found
            : throw new UnauthorizedAccessException($"Scripts can't write to \"{path}\".");

    /// <summary>Gives the file or folder that a script may read; whether it is there is another question.</summary>
    public static bool TryRead(string path, [NotNullWhen(true)] out string? found)
    {
        if (!PackagedFiles.IsPackaged(path)) return TryFind(path, out found, Folders.Lasting, Folders.Cache, Folders.Packaged);
        return PackagedFiles.TryFind(path, out found) && TryFind(found, out found, Folders.Packaged);
    }

    /// <inheritdoc cref="TryRead"/>
    /// <exception cref="UnauthorizedAccessException">It is none of theirs.</exception>
    public static string ToRead(string path) =>
        TryRead(path, out string? found) ? found : throw new UnauthorizedAccessException($"Scripts can't read \"{path}\".");

    private static bool TryFind(string path, [NotNullWhen(true)] out string? found, params ReadOnlySpan<string> folders)
    {
        found = null;
        if (path.Contains('\0')) return false;
        string full = Path.TrimEndingDirectorySeparator(Path.GetFullPath(LocalFile.Find(path) ?? path, Folders.Lasting));
        foreach (string folder in folders)
        {
            string root = Path.TrimEndingDirectorySeparator(folder);
            if (!full.StartsWith(root + Path.DirectorySeparatorChar, StringComparison.Ordinal)) continue;
            string[] parts = full[(root.Length + 1)..].Split(Path.DirectorySeparatorChar);
            bool isOwn = parts.Length == 1 && !Directory.Exists(full);
            if (isOwn || Closed.Contains(parts[0].Split('.')[0], StringComparer.OrdinalIgnoreCase) || HasLink(root, parts)) return false;
            found = full;
            return true;
        }

        return false;
    }

    private static string[] PartsOf(string found)
    {
        string folder = found.StartsWith(Folders.Lasting, StringComparison.Ordinal) ? Folders.Lasting : Folders.Cache;
        return Path.GetRelativePath(folder, found).Split(Path.DirectorySeparatorChar);
    }

    /// <summary>A link could lead anywhere, also later.</summary>
    private static bool HasLink(string folder, string[] parts)
    {
        foreach (string part in parts)
        {
            folder = Path.Combine(folder, part);
            if (new FileInfo(folder).LinkTarget is not null) return true;
        }

        return false;
    }
}
