namespace KX.Utility;

// Files. Texts are UTF-8 without a mark. A write that fails leaves the old file, says so in the log and tells its caller.
public static partial class PUtil
{
    [Exposed]
    public static void SaveBytesToFile(string filePath, byte[] data, bool createDir = false) => Save(filePath, data, createDir);

    /// <summary>Saves a text, and makes the folder for it.</summary>
    [Exposed]
    public static void SaveStringToFile(string filePath, string data) => Save(filePath, System.Text.Encoding.UTF8.GetBytes(data), createFolder: true);

    [Exposed] public static void AppendStringToFile(string filePath, string data) => File.AppendAllText(filePath, data);

    [Exposed]
    public static string? LoadStringFromFile(string filePath)
    {
        if (!File.Exists(filePath))
        {
            GameLog.LogWarning(Format("File {0} not exist!", filePath));
            return null;
        }

        try
        {
            return File.ReadAllText(filePath);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            GameLog.LogError(Format("Load file {0} error!", filePath));
            return null;
        }
    }

    /// <summary>The length in bytes; 0 for a file that isn't there.</summary>
    [Exposed] public static long GetFileSize(string filePath) => File.Exists(filePath) ? new FileInfo(filePath).Length : 0;

    [Exposed] public static bool CheckFileExit(string filePath) => File.Exists(filePath);

    /// <summary>Tells whether a folder was there already, and can make one that wasn't.</summary>
    [Exposed]
    public static bool CheckDirectory(string path, bool autoCreat)
    {
        if (Directory.Exists(path)) return true;
        if (autoCreat) Directory.CreateDirectory(path);
        return false;
    }

    /// <summary>The path in the letter case in which the file system keeps it; unchanged when nothing is there.</summary>
    [Exposed]
    public static string GetExactPathName(string pathName)
    {
        if (!Path.Exists(pathName)) return pathName;
        var entry = new DirectoryInfo(pathName);
        if (entry.Parent is null) return entry.Name.ToUpperInvariant();

        string stored = entry.Name;
        foreach (var neighbour in entry.Parent.EnumerateFileSystemInfos())
        {
            if (neighbour.Name == entry.Name) return Path.Combine(GetExactPathName(entry.Parent.FullName), entry.Name);
            if (neighbour.Name.Equals(entry.Name, StringComparison.OrdinalIgnoreCase)) stored = neighbour.Name;
        }

        return Path.Combine(GetExactPathName(entry.Parent.FullName), stored);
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
        list.AddRange(Directory.EnumerateFiles(Path.GetFullPath(pathname)));
        foreach (string folder in Directory.EnumerateDirectories(pathname)) GetFilesRecursion(folder, ref list);
    }

    /// <summary>The names of the test pictures that come with the game.</summary>
    [Exposed]
    public static string[] GetTestPicAllName()
    {
        string folder = Path.Combine(Folders.Packaged, "bundles/gui/images/test_pic");
        return [.. Directory.EnumerateFiles(folder).Where(static file => !file.EndsWith(".meta")).Select(static file => Path.GetFileName(file).Split('.')[0])];
    }

    private static void Save(string path, byte[] content, bool createFolder)
    {
        try
        {
            string folder = Path.GetDirectoryName(Path.GetFullPath(path))!;
            if (!createFolder && !Directory.Exists(folder)) throw new DirectoryNotFoundException($"There is no folder {folder}.");
            SafeFile.Write(path, content);
        }
        catch
        {
            GameLog.LogError(Format("Save file {0} Error!", path));
            throw;
        }
    }
}
