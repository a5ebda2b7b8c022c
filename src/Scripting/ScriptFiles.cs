namespace Scripting;

/// <summary>Finds the files of scripts in a list of folders, the first one first, and never outside of them.</summary>
internal sealed class ScriptFiles
{
    private readonly List<string> folders = [];

    public void AddFolder(string folder) => folders.Add(Path.GetFullPath(folder));

    /// <summary>Reads a script by its name below a folder, with slashes or dots between, with or without ".lua".</summary>
    public byte[]? Read(string name, out string relativePath)
    {
        relativePath = (name.EndsWith(".lua", StringComparison.Ordinal) ? name[..^4] : name).Replace('.', '/') + ".lua";
        foreach (string folder in folders)
        {
            string path = Path.GetFullPath(Path.Combine(folder, relativePath));
            if (path.StartsWith(folder, StringComparison.Ordinal) && File.Exists(path)) return File.ReadAllBytes(path);
        }

        return null;
    }

    public override string ToString() => string.Join(", ", folders);
}
