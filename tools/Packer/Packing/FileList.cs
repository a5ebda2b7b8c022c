using System.Security.Cryptography;
using System.Text.Json;

namespace Packer.Packing;

/// <summary>A list of files with their MD5 and size, from which an update finds out what to download again.</summary>
internal sealed class FileList
{
    private readonly SortedDictionary<string, ListedFile> files = new(StringComparer.Ordinal);

    public void Add(string name, ListedFile file) => files.Add(name, file);

    public byte[] ToJson()
    {
        using var text = new MemoryStream();
        using (var json = new Utf8JsonWriter(text))
        {
            json.WriteStartObject();
            foreach (var (name, (digest, size)) in files)
            {
                json.WriteStartObject(name);
                json.WriteString("md5", digest);
                json.WriteNumber("size", size);
                json.WriteEndObject();
            }

            json.WriteEndObject();
        }

        return text.ToArray();
    }
}

/// <param name="Digest">The MD5 of the content, in lower case.</param>
internal readonly record struct ListedFile(string Digest, int Size)
{
    public static ListedFile Of(ReadOnlySpan<byte> content) => new(Convert.ToHexStringLower(MD5.HashData(content)), content.Length);
}
