namespace Scripting;

/// <summary>Finds the files of scripts in a list of folders, the first one first, and never outside of them.</summary>
internal sealed class ScriptFiles
{
    private readonly List<string> folders = [];

    public void AddFolder(string folder) => folders.Add(Path.GetFullPath(folder + Path.DirectorySeparatorChar));

    /// <summary>The file of a script by its name, which has slashes or dots between folders, and may end in ".lua".</summary>
    public static string PathOf(string name) => (name.EndsWith(".lua", StringComparison.Ordinal) ? name[..^4] : name).Replace('.', '/') + ".lua";

    public byte[]? ReadScript(string name, out string path) => Read(path = PathOf(name));

    public byte[]? Read(string path)
    {
        foreach (string folder in folders)
        {
            string full = Path.GetFullPath(Path.Combine(folder, path));
            if (full.StartsWith(folder, StringComparison.Ordinal) && File.Exists(full)) return File.ReadAllBytes(full);
        }

        return null;
    }

    public override string ToString() => string.Join(", ", folders);
}
