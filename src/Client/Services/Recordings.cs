using System.Diagnostics.CodeAnalysis;

namespace KX.Manager;

/// <summary>The voice recordings of this run, by the names that scripts use. Each one is a file in the same folder.</summary>
internal sealed class Recordings
{
    private const string Ending = ".dat";

    private readonly string folder = $"{Folders.Lasting}/voice".Replace('\\', '/');
    private readonly HashSet<string> known = [];

    /// <summary>Returns the file path of a voice recording, and creates its folder.</summary>
    public string PathOf(string name) => $"{Directory.CreateDirectory(folder).FullName}/{name}{Ending}";

    public static string NameOf(string path) => Path.GetFileNameWithoutExtension(path);

    public void Add(string name) => known.Add(name);

    public void Forget(string name) => known.Remove(name);

    public bool TryFind(string name, [NotNullWhen(true)] out string? path)
    {
        path = known.Contains(name) ? PathOf(name) : null;
        return path is not null;
    }

    public bool IsThere(string name) => TryFind(name, out string? path) && File.Exists(path);

    public void Delete(string name)
    {
        if (TryFind(name, out string? path)) File.Delete(path);
        Forget(name);
    }

    public void Clear()
    {
        known.Clear();
        Folders.Delete(folder);
    }
}
