using System.Diagnostics.CodeAnalysis;

namespace Engine.Platform;

/// <summary>Restricts the file access of scripts, which come from a server. All of it goes through this class.</summary>
/// <remarks>
/// Scripts can read and write in <see cref="Folders.Lasting"/> and <see cref="Folders.Cache"/>, and read the packaged files. They can't
/// access the <see cref="Closed"/> folders, nor files directly in one of these three folders: those belong to the program (settings,
/// keys, its own records). Relative paths start in <see cref="Folders.Lasting"/>.
/// </remarks>
public static class ScriptPath
{
    /// <summary>
    /// Names of top-level folders that scripts can't access: those of code, scripts and records. Extensions are ignored: "client" also covers
    /// "client.ready".
    /// </summary>
    public static IReadOnlyCollection<string> Closed { get; set; } = [];

    /// <summary>Names of folders, at any depth, that are read-only for scripts.</summary>
    public static IReadOnlyCollection<string> Fixed { get; set; } = [];

    /// <summary>Returns the full path of a file or folder that a script may write.</summary>
    /// <exception cref="UnauthorizedAccessException">Scripts have no access to it.</exception>
    public static string ToWrite(string path) =>
        TryFind(path, out string? found, Folders.Lasting, Folders.Cache) && !PartsOf(found).Any(static part => Fixed.Contains(part, StringComparer.OrdinalIgnoreCase))
            ? found
            : throw new UnauthorizedAccessException($"Scripts can't write to \"{path}\".");

    /// <summary>Finds the full path of a file or folder that a script may read. A file with a "packaged://" address and a top-level folder have to
    /// exist.</summary>
    public static bool TryRead(string path, [NotNullWhen(true)] out string? found)
    {
        if (!PackagedFiles.IsPackaged(path)) return TryFind(path, out found, Folders.Lasting, Folders.Cache, Folders.Packaged);
        return PackagedFiles.TryFind(path, out found) && TryFind(found, out found, Folders.Packaged);
    }

    /// <inheritdoc cref="TryRead"/>
    /// <exception cref="UnauthorizedAccessException">Scripts have no access to it.</exception>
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

    /// <summary>Whether a part of the path is a symbolic link, which could lead out of the folder, now or after its target changes.</summary>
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
