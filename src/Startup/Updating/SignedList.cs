using System.Collections.Frozen;
using System.Text.Json;

namespace Startup;

/// <summary>What a list says of one file.</summary>
public readonly record struct ListedFile(string Digest, long Size);

/// <summary>A list of files that the publisher signed. No updater installs by any other.</summary>
/// <remarks>
/// It looks like { "": { "version": 7 }, "main.lua": { "md5": "its digest", "size": 120 } }. By the version a client knows a list that
/// somebody kept: it takes none that is older than what it has. A list of patches is an array, and as new as the newest of them.
/// </remarks>
public sealed class SignedList
{
    private readonly byte[] signature;

    /// <summary>Throws an <see cref="IOException"/> when the publisher did not sign the text, or when it is no list.</summary>
    public SignedList(byte[] text, byte[] signature)
    {
        if (!PublishedList.IsGenuine(text, signature)) throw new IOException("The publisher did not sign it.");
        (Text, this.signature) = (text, signature);
        try
        {
            using var list = JsonDocument.Parse(text);
            if (list.RootElement.ValueKind == JsonValueKind.Array)
            {
                Version = list.RootElement.EnumerateArray().Select(static patch => patch.GetProperty("resVer").GetInt32()).DefaultIfEmpty().Max();
                return;
            }

            if (list.RootElement.TryGetProperty("", out var itself)) Version = itself.GetProperty("version").GetInt32();
            Files = list.RootElement.EnumerateObject().Where(static file => file.Name.Length > 0).ToFrozenDictionary(
                static file => file.Name,
                static file => new ListedFile(file.Value.GetProperty("md5").GetString()!, file.Value.GetProperty("size").GetInt64()));
        }
        catch (Exception exception) when (exception is JsonException or KeyNotFoundException or InvalidOperationException or FormatException or ArgumentException)
        {
            throw new IOException($"It is no list of files: {exception.Message}");
        }
    }

    public byte[] Text { get; }

    public int Version { get; }

    /// <summary>The files by their paths.</summary>
    public FrozenDictionary<string, ListedFile> Files { get; } = FrozenDictionary<string, ListedFile>.Empty;

    public static SignedList Read(string path) => new(File.ReadAllBytes(path), File.ReadAllBytes(path + PublishedList.SignatureEnding));

    /// <summary>Asks a server for a list. Null when it has none; whatever else goes wrong is an <see cref="IOException"/>.</summary>
    /// <param name="address">Where the list is; its signature lies beside it.</param>
    /// <param name="patience">Seconds in which something has to come.</param>
    public static async Task<SignedList?> Fetch(string address, double patience)
    {
        byte[]?[] answers = await Task.WhenAll(Get(address, patience), Get(PublishedList.AddressOfSignature(address), patience));
        if (answers[0] is not { } text) return null;
        try
        {
            return new SignedList(text, answers[1] ?? throw new IOException("There is no signature."));
        }
        catch (IOException exception)
        {
            throw new IOException($"{Secrets.WithoutQuery(address)} can't be used. {exception.Message}");
        }
    }

    /// <summary>Puts the list where <see cref="Read"/> finds it.</summary>
    public void Save(string path)
    {
        SafeFile.Write(path + PublishedList.SignatureEnding, signature);
        SafeFile.Write(path, Text);
    }

    private static async Task<byte[]?> Get(string address, double patience)
    {
        using var call = WebCall.Get(address);
        call.Timeout = patience;
        string? error = await call.SendAsync();
        if (call.Status == 404) return null;
        return error is null ? call.Data.ToArray() : throw new IOException($"{Secrets.WithoutQuery(address)}: {error}", call.Cause);
    }
}
