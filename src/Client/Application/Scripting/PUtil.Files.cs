using System.Text;
using KX.Core;

namespace KX.Utility;

// File access for scripts.
public static partial class PUtil
{
    [Exposed]
    public static void SaveBytesToFile(string filePath, byte[] data, bool createDir = false) => ScriptFiles.Save(filePath, data, createDir);

    /// <summary>Saves a text in a file, and creates the file's folder if needed.</summary>
    [Exposed]
    public static void SaveStringToFile(string filePath, string data) => ScriptFiles.Save(filePath, Encoding.UTF8.GetBytes(data), createFolder: true);

    [Exposed] public static void AppendStringToFile(string filePath, string data) => ScriptFiles.Append(filePath, data);

    [Exposed] public static string? LoadStringFromFile(string filePath) => ScriptFiles.Load(filePath);

    [Exposed] public static long GetFileSize(string filePath) => ScriptFiles.GetSize(filePath);

    [Exposed] public static bool CheckFileExit(string filePath) => ScriptFiles.Exists(filePath);

    /// <summary>Returns whether a folder exists. Optionally creates a missing one, for which it still returns false.</summary>
    [Exposed] public static bool CheckDirectory(string path, bool autoCreat) => ScriptFiles.CheckFolder(path, autoCreat);

    /// <summary>
    /// Returns the full path of a file or folder. If the file system ignores case, corrects the letter case to the stored one. Unchanged when
    /// nothing exists there.
    /// </summary>
    [Exposed] public static string GetExactPathName(string pathName) => ScriptFiles.GetStoredPath(pathName);

    /// <summary>Returns the part of a path between its last backslash and its last dot.</summary>
    [Exposed]
    public static string GetFileName(string path)
    {
        int dot = path.LastIndexOf('.');
        if (dot >= 0) path = path[..dot];
        return path[(path.LastIndexOf('\\') + 1)..];
    }

    /// <summary>Appends all files below a folder, which must exist, to a list; those of a folder before those of its subfolders.</summary>
    [Exposed] public static void GetFilesRecursion(string pathname, ref List<string> list) => ScriptFiles.List(pathname, list);

    /// <summary>Returns the names of the packaged test images, without extensions.</summary>
    [Exposed]
    public static string[] GetTestPicAllName()
    {
        string folder = Path.Combine(Folders.Packaged, "bundles/gui/images/test_pic");
        if (!Directory.Exists(folder)) return [];
        return [.. Directory.EnumerateFiles(folder).Where(static file => !file.EndsWith(".meta")).Select(static file => Path.GetFileName(file).Split('.')[0])];
    }
}
