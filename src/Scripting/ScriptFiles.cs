namespace Scripting;

/// <summary>Reads script files from a list of folders, and never from elsewhere. The first folder that has a file is used.</summary>
internal sealed class ScriptFiles
{
    private readonly List<string> folders = [];

    public void AddFolder(string folder) => folders.Add(Path.GetFullPath(folder + Path.DirectorySeparatorChar));

    /// <summary>Returns the relative path of a script. Its name may separate folders by slashes or dots, and may end in ".lua".</summary>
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
