using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Nodes;
using Startup;

namespace UpdateServer;

/// <summary>Digests and sizes of files by name, as in update lists.</summary>
public sealed class FileRecords : SortedDictionary<string, ListedFile>
{
    public FileRecords() : base(StringComparer.Ordinal)
    {
    }

    public FileRecords(IEnumerable<KeyValuePair<string, ListedFile>> files) : this()
    {
        foreach (var (name, file) in files) this[name] = file;
    }

    /// <summary>Reads a file list without a version and a signature, such as that of a package.</summary>
    public static FileRecords Read(string file) => new(JsonNode.Parse(File.ReadAllText(file))!.AsObject().Select(static entry =>
        KeyValuePair.Create(entry.Key, new ListedFile(entry.Value!["md5"]!.ToString(), (long)entry.Value["size"]!))));

    public void Add(string name, ReadOnlySpan<byte> content) => this[name] = new ListedFile(Convert.ToHexStringLower(MD5.HashData(content)), content.Length);

    /// <summary>Returns the files that are new, changed or deleted since an older state. Deleted ones have an empty digest.</summary>
    public FileRecords ChangesSince(FileRecords before)
    {
        var changes = new FileRecords(this.Where(file => !before.TryGetValue(file.Key, out var old) || old != file.Value));
        foreach (string gone in before.Keys.Except(Keys)) changes[gone] = new ListedFile("", 0);
        return changes;
    }

    /// <summary>Returns the digests and sizes of the files as the JSON of an update list.</summary>
    /// <param name="version">The version of the list, if it has one. Clients reject lists that are older than theirs.</param>
    /// <param name="code">Only for the list of an edition: the version of its code.</param>
    /// <param name="history">Only for the list of an edition: the id of the history that it belongs to.</param>
    public byte[] ToJson(int? version = null, int? code = null, string? history = null)
    {
        var list = new JsonObject();
        if (version is not null) list[""] = new JsonObject { ["version"] = version };
        if (code is not null) list[""]!["code"] = code;
        if (history is not null) list[""]!["history"] = history;
        foreach (var (name, file) in this) list[name] = new JsonObject { ["md5"] = file.Digest, ["size"] = file.Size };
        return JsonSerializer.SerializeToUtf8Bytes(list);
    }
}
