using System.Text;
using KX.Core;

namespace KX.Utility;

// Files that scripts reach.
public static partial class PUtil
{
    [Exposed]
    public static void SaveBytesToFile(string filePath, byte[] data, bool createDir = false) => ScriptFiles.Save(filePath, data, createDir);

    /// <summary>Saves a text, and makes the folder for it.</summary>
    [Exposed]
    public static void SaveStringToFile(string filePath, string data) => ScriptFiles.Save(filePath, Encoding.UTF8.GetBytes(data), createFolder: true);

    [Exposed] public static void AppendStringToFile(string filePath, string data) => ScriptFiles.Append(filePath, data);

    [Exposed] public static string? LoadStringFromFile(string filePath) => ScriptFiles.Load(filePath);

    [Exposed] public static long GetFileSize(string filePath) => ScriptFiles.GetSize(filePath);

    [Exposed] public static bool CheckFileExit(string filePath) => ScriptFiles.Exists(filePath);

    /// <summary>Tells whether a folder was there already, and can make one that wasn't.</summary>
    [Exposed] public static bool CheckDirectory(string path, bool autoCreat) => ScriptFiles.CheckFolder(path, autoCreat);

    /// <summary>The path in the letter case in which the file system keeps it; unchanged when nothing is there.</summary>
    [Exposed] public static string GetExactPathName(string pathName) => ScriptFiles.GetStoredPath(pathName);

    /// <summary>The name without what follows the last dot, and without what stands before the last backslash.</summary>
    [Exposed]
    public static string GetFileName(string path)
    {
        int dot = path.LastIndexOf('.');
        if (dot >= 0) path = path[..dot];
        return path[(path.LastIndexOf('\\') + 1)..];
    }

    /// <summary>Appends all files below a folder, those of a folder before those of its subfolders.</summary>
    [Exposed] public static void GetFilesRecursion(string pathname, ref List<string> list) => ScriptFiles.List(pathname, list);

    /// <summary>The names of the test pictures that come with the game.</summary>
    [Exposed]
    public static string[] GetTestPicAllName()
    {
        string folder = Path.Combine(Folders.Packaged, "bundles/gui/images/test_pic");
        if (!Directory.Exists(folder)) return [];
        return [.. Directory.EnumerateFiles(folder).Where(static file => !file.EndsWith(".meta")).Select(static file => Path.GetFileName(file).Split('.')[0])];
    }
}
