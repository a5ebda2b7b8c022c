using KX.Utility;

namespace KX.Core;

/// <summary>Reads and writes files for scripts. Texts are UTF-8 without a byte order mark.</summary>
/// <remarks>A failed <see cref="Save"/> keeps the old file, is logged and throws.</remarks>
internal static class ScriptFiles
{
    public static bool Exists(string path) => ScriptPath.TryRead(path, out string? file) && File.Exists(file);

    /// <summary>Returns the size in bytes; 0 for a file that is missing or closed to scripts.</summary>
    public static long GetSize(string path) => Exists(path) ? new FileInfo(ScriptPath.ToRead(path)).Length : 0;

    /// <summary>Returns the text of a file; null when it is missing or can't be read.</summary>
    public static string? Load(string path)
    {
        if (!ScriptPath.TryRead(path, out string? file) || !File.Exists(file))
        {
            GameLog.LogWarning($"File {path} not exist!");
            return null;
        }

        try
        {
            return File.ReadAllText(file);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            GameLog.LogError($"Load file {path} error!");
            return null;
        }
    }

    public static void Save(string path, byte[] content, bool createFolder)
    {
        try
        {
            string file = ScriptPath.ToWrite(path);
            string folder = Path.GetDirectoryName(file)!;
            if (!createFolder && !Directory.Exists(folder)) throw new DirectoryNotFoundException($"There is no folder {folder}.");
            SafeFile.Write(file, content);
        }
        catch
        {
            GameLog.LogError($"Save file {path} Error!");
            throw;
        }
    }

    public static void Append(string path, string text) => File.AppendAllText(ScriptPath.ToWrite(path), text);

    /// <summary>Returns whether a folder existed before the call. If not, creates it on request.</summary>
    public static bool CheckFolder(string path, bool create)
    {
        if (ScriptPath.TryRead(path, out string? folder) && Directory.Exists(folder)) return true;
        // A folder may be created if files in it may be written.
        if (create) Directory.CreateDirectory(Path.GetDirectoryName(ScriptPath.ToWrite(Path.Combine(path, "any")))!);
        return false;
    }

    /// <summary>
    /// Appends the paths of all files in a folder, and then in its subfolders, to a list. Skips subfolders that are closed to scripts. Throws if
    /// the folder is missing.
    /// </summary>
    public static void List(string path, List<string> files)
    {
        string folder = ScriptPath.ToRead(path);
        files.AddRange(Directory.EnumerateFiles(folder));
        foreach (string inner in Directory.EnumerateDirectories(folder))
            if (ScriptPath.TryRead(inner, out _)) List(inner, files);
    }

    /// <summary>Returns the full path of a file or folder, in the letter case of the file system; the given path when nothing exists there.</summary>
    public static string GetStoredPath(string path) =>
        ScriptPath.TryRead(path, out string? found) && Path.Exists(found) ? GetStoredPath(new DirectoryInfo(found)) : path;

    private static string GetStoredPath(DirectoryInfo entry)
    {
        if (entry.Parent is null) return entry.Name.ToUpperInvariant();

        string stored = entry.Name;
        foreach (var neighbour in entry.Parent.EnumerateFileSystemInfos())
        {
            if (neighbour.Name == entry.Name) return Path.Combine(GetStoredPath(entry.Parent), entry.Name);
            if (neighbour.Name.Equals(entry.Name, StringComparison.OrdinalIgnoreCase)) stored = neighbour.Name;
        }

        return Path.Combine(GetStoredPath(entry.Parent), stored);
    }
}
