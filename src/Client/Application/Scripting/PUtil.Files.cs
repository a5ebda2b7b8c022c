namespace KX.Utility;

// Files that scripts reach. Texts are UTF-8 without a mark. A write that fails leaves the old file, says so in the log and tells its caller.
public static partial class PUtil
{
    [Exposed]
    public static void SaveBytesToFile(string filePath, byte[] data, bool createDir = false) => Save(filePath, data, createDir);

    /// <summary>Saves a text, and makes the folder for it.</summary>
    [Exposed]
    public static void SaveStringToFile(string filePath, string data) => Save(filePath, System.Text.Encoding.UTF8.GetBytes(data), createFolder: true);

    [Exposed] public static void AppendStringToFile(string filePath, string data) => File.AppendAllText(ScriptPath.ToWrite(filePath), data);

    [Exposed]
    public static string? LoadStringFromFile(string filePath)
    {
        if (!ScriptPath.TryRead(filePath, out string? file) || !File.Exists(file))
        {
            GameLog.LogWarning(Format("File {0} not exist!", filePath));
            return null;
        }

        try
        {
            return File.ReadAllText(file);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            GameLog.LogError(Format("Load file {0} error!", filePath));
            return null;
        }
    }

    /// <summary>The length in bytes; 0 for a file that isn't there.</summary>
    [Exposed] public static long GetFileSize(string filePath) => CheckFileExit(filePath) ? new FileInfo(ScriptPath.ToRead(filePath)).Length : 0;

    [Exposed] public static bool CheckFileExit(string filePath) => ScriptPath.TryRead(filePath, out string? file) && File.Exists(file);

    /// <summary>Tells whether a folder was there already, and can make one that wasn't.</summary>
    [Exposed]
    public static bool CheckDirectory(string path, bool autoCreat)
    {
        if (ScriptPath.TryRead(path, out string? folder) && Directory.Exists(folder)) return true;
        // Whoever may write into it may make it.
        if (autoCreat) Directory.CreateDirectory(Path.GetDirectoryName(ScriptPath.ToWrite(Path.Combine(path, "any")))!);
        return false;
    }

    /// <summary>The path in the letter case in which the file system keeps it; unchanged when nothing is there.</summary>
    [Exposed]
    public static string GetExactPathName(string pathName)
    {
        return ScriptPath.TryRead(pathName, out string? found) && Path.Exists(found) ? GetStoredName(new DirectoryInfo(found)) : pathName;
    }

    private static string GetStoredName(DirectoryInfo entry)
    {
        if (entry.Parent is null) return entry.Name.ToUpperInvariant();

        string stored = entry.Name;
        foreach (var neighbour in entry.Parent.EnumerateFileSystemInfos())
        {
            if (neighbour.Name == entry.Name) return Path.Combine(GetStoredName(entry.Parent), entry.Name);
            if (neighbour.Name.Equals(entry.Name, StringComparison.OrdinalIgnoreCase)) stored = neighbour.Name;
        }

        return Path.Combine(GetStoredName(entry.Parent), stored);
    }

    /// <summary>The name without what follows the last dot, and without what stands before the last backslash.</summary>
    [Exposed]
    public static string GetFileName(string path)
    {
        int dot = path.LastIndexOf('.');
        if (dot >= 0) path = path[..dot];
        return path[(path.LastIndexOf('\\') + 1)..];
    }

    /// <summary>Appends all files below a folder, those of a folder before those of its subfolders.</summary>
    [Exposed]
    public static void GetFilesRecursion(string pathname, ref List<string> list)
    {
        string folder = ScriptPath.ToRead(pathname);
        list.AddRange(Directory.EnumerateFiles(folder));
        foreach (string inner in Directory.EnumerateDirectories(folder))
            if (ScriptPath.TryRead(inner, out _)) GetFilesRecursion(inner, ref list);
    }

    /// <summary>The names of the test pictures that come with the game.</summary>
    [Exposed]
    public static string[] GetTestPicAllName()
    {
        string folder = Path.Combine(Folders.Packaged, "bundles/gui/images/test_pic");
        if (!Directory.Exists(folder)) return [];
        return [.. Directory.EnumerateFiles(folder).Where(static file => !file.EndsWith(".meta")).Select(static file => Path.GetFileName(file).Split('.')[0])];
    }

    private static void Save(string path, byte[] content, bool createFolder)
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
            GameLog.LogError(Format("Save file {0} Error!", path));
            throw;
        }
    }
}
