using System.Text;

namespace KX.Utility;

/// <summary>A table of the scripts that a tool writes: one entry a line, each beginning with its key.</summary>
internal sealed class LuaTableFile(string path, string tableName)
{
    private const string DoNotEdit = "此文件由工具生成，请勿手动修改！";

    private readonly string InitContent =
        $"--{DoNotEdit}\nlocal {tableName} =\n{{\n}}\nreturn {tableName}";

    /// <summary>Puts an entry in the place of the one with the same key, or behind the others.</summary>
    /// <param name="entry">Text like "{id=3,…},", whose key goes up to the first comma.</param>
    public void Write(string entry)
    {
        string content = File.Exists(path) ? File.ReadAllText(path) : InitContent;
        List<string> tableLines = [.. content.TrimEnd('\n').Split('\n').Select(static line => line.TrimEnd('\r'))];
        string line = '\t' + entry;
        string key = line[..(line.IndexOf(',') + 1)];
        int place = tableLines.FindIndex(known => known.StartsWith(key, StringComparison.Ordinal));
        if (place >= 0) tableLines[place] = line;
        else tableLines.Insert(tableLines.FindLastIndex(static known => known == "}"), line);
        SafeFile.Write(path, Encoding.UTF8.GetBytes(string.Join('\n', tableLines) + '\n'));
    }
}
