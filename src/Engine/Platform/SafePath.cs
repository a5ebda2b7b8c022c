using System.Diagnostics.CodeAnalysis;

namespace Engine.Platform;

/// <summary>Keeps paths that come from outside (downloaded lists, scripts, other players) within their folder.</summary>
public static class SafePath
{
    /// <summary>Joins a folder and a path below it. False when the path is rooted, has a ".." or colon, or names the folder itself.</summary>
    public static bool TryCombine(string folder, string path, [NotNullWhen(true)] out string? combined)
    {
        combined = null;
        path = path.Replace('\\', '/');
        if (path.StartsWith('/') || path.AsSpan().ContainsAny(':', '\0') || path.Split('/').Contains("..")) return false;

        string root = Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder)) + Path.DirectorySeparatorChar;
        string full = Path.GetFullPath(root + path);
        if (full.Length <= root.Length) return false;
        combined = full;
        return true;
    }

    /// <summary>Joins a folder and a path below it. Throws an <see cref="IOException"/> for an unsafe path, such as one with "..".</summary>
    public static string Combine(string folder, string path) =>
        TryCombine(folder, path, out string? combined) ? combined : throw new IOException($"The path \"{path}\" leads out of its folder.");

    /// <summary>Whether a text is a valid name for a single file or folder: no separators or colons, not only dots, under 256 characters.</summary>
    public static bool IsPlainName(string name) =>
        name.Length is > 0 and < 256 && !name.AsSpan().ContainsAny("/\\:\0") && name.Trim(' ', '.').Length > 0;
}
