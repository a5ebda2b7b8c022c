using Startup;

namespace KX.Manager;

/// <summary>What a list says of one file.</summary>
[Exposed]
public class ResFilesInfo
{
    /// <summary>Lists compare it as it is written. An empty one marks a file that is to go.</summary>
    [Exposed] public string md5 = "";

    /// <summary>Bytes.</summary>
    [Exposed] public int size;

    [Exposed]
    public ResFilesInfo()
    {
    }

    [Exposed]
    public ResFilesInfo(string md5, int size) => (this.md5, this.size) = (md5, size);

    /// <summary>Whether the file is there. The power may have failed before all of it was on the disk.</summary>
    internal bool IsIn(string folder, string name) =>
        SafePath.TryCombine(folder, name, out string? path) && new FileInfo(path) is { Exists: true } file && (size == 0 || file.Length == size);

    internal static Dictionary<string, ResFilesInfo> Of(SignedList list) =>
        list.Files.ToDictionary(static file => file.Key, static file => new ResFilesInfo(file.Value.Digest, (int)file.Value.Size));
}
