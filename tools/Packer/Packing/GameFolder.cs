using System.IO.Enumeration;
using System.Security.Cryptography;

namespace Packer.Packing;

/// <summary>Size and modification time (in UTC ticks) of a file, to notice changes.</summary>
internal readonly record struct FileStamp(long Length, long Changed);

/// <summary>The folder of the game's source files, without hidden ones. File paths are relative to it.</summary>
internal sealed class GameFolder
{
    private readonly Dictionary<string, string> paths = new(StringComparer.OrdinalIgnoreCase);

    public GameFolder(string root)
    {
        Root = Path.GetFullPath(root);
        var found = new FileSystemEnumerable<(string Path, FileStamp Stamp)>(
            Root,
            static (ref FileSystemEntry entry) => (entry.ToFullPath(), new FileStamp(entry.Length, entry.LastWriteTimeUtc.UtcTicks)),
            new EnumerationOptions { RecurseSubdirectories = true, AttributesToSkip = FileAttributes.Hidden })
        {
            ShouldIncludePredicate = static (ref FileSystemEntry entry) => !entry.IsDirectory,
        };
        foreach (var (path, stamp) in found)
        {
            string name = path[(Root.Length + 1)..].Replace('\\', '/');
            paths[name] = name;
            Stamps[name] = stamp;
        }
    }

    public string Root { get; }

    /// <summary>The size and modification time of all files, by path.</summary>
    public SortedDictionary<string, FileStamp> Stamps { get; } = new(StringComparer.Ordinal);

    /// <summary>Finds a file regardless of case. Returns its path in the exact spelling; null when there is none.</summary>
    public string? Find(string path) => paths.GetValueOrDefault(path);

    /// <summary>Whether a file has been changed or deleted since the folder was searched.</summary>
    public bool HasChanged(string path) =>
        new FileInfo(Path.Combine(Root, path)) is not { Exists: true } now || new FileStamp(now.Length, now.LastWriteTimeUtc.Ticks) != Stamps[path];

    public byte[] Read(string path) => File.ReadAllBytes(Path.Combine(Root, path));

    public ulong DigestOf(string path) => BitConverter.ToUInt64(SHA256.HashData(Read(path)));
}
