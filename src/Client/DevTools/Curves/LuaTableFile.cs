using System.Text;
using KX.Const;

namespace KX.Utility;

/// <summary>The folder of the script sources, to which tools export files. Players have none.</summary>
internal static class ExportFolder
{
    /// <summary>Returns the full path of a file in the folder; null, with an error in the log, when the settings name no such folder.</summary>
    public static string? GetPath(string file)
    {
        string folder = ClientSettings.Current.ExportFolder;
        if (folder.Length > 0) return Path.GetFullPath(Path.Combine(Folders.Program, folder, file));
        GameLog.LogError($"{file} isn't written: the settings name no ExportFolder.");
        return null;
    }
}

/// <summary>A generated Lua file that contains one table. Each line holds an entry, which begins with its key.</summary>
/// <param name="file">The path of the file in the <see cref="ExportFolder"/>.</param>
internal sealed class LuaTableFile(string file, string tableName)
{
    private const string DoNotEdit = "此文件由工具生成，请勿手动修改！";

    private readonly string initContent =
        $"--{DoNotEdit}\nlocal {tableName} =\n{{\n}}\nreturn {tableName}";

    /// <summary>Replaces the entry with the same key, or adds a new one at the end. Creates the file if it doesn't exist.</summary>
    /// <param name="entry">Text like "{id=3,…},". The part up to the first comma is the key.</param>
    public void Write(string entry)
    {
        if (ExportFolder.GetPath(file) is not { } path) return;
        string content = File.Exists(path) ? File.ReadAllText(path) : initContent;
        List<string> tableLines = [.. content.TrimEnd('\n').Split('\n').Select(static line => line.TrimEnd('\r'))];
        string line = '\t' + entry;
        string key = line[..(line.IndexOf(',') + 1)];
        int index = tableLines.FindIndex(known => known.StartsWith(key, StringComparison.Ordinal));
        if (index >= 0) tableLines[index] = line;
        else tableLines.Insert(tableLines.FindLastIndex(static known => known == "}"), line);
        SafeFile.Write(path, Encoding.UTF8.GetBytes(string.Join('\n', tableLines) + '\n'));
    }
}
