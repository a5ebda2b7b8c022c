using System.Collections.Frozen;
using System.Text.Json;

namespace Startup;

/// <summary>The entry of a file in a list.</summary>
/// <param name="Digest">The file's digest; empty for a deleted file.</param>
/// <param name="Size">The size in bytes.</param>
public readonly record struct ListedFile(string Digest, long Size);

/// <summary>An update manifest: a list of files with their digests, signed by the publisher. Updaters accept no other lists.</summary>
/// <remarks>
/// An example: { "": { "version": 7 }, "main.lua": { "md5": "its digest", "size": 120 } }. The version prevents downgrades: a client
/// accepts no list that is older than its own. A list of patches is an array, and has the version of its newest patch.
/// </remarks>
public sealed class SignedList
{
    private readonly byte[] signature;

    /// <summary>
    /// Verifies and parses a list. Throws an <see cref="IOException"/> when the publisher did not sign the text, or when it is not a list.
    /// </summary>
    public SignedList(byte[] text, byte[] signature)
    {
        if (!PublishedList.IsGenuine(text, signature)) throw new IOException("The signature of the publisher is invalid.");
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
            throw new IOException($"The text is not a list of files: {exception.Message}");
        }
    }

    public byte[] Text { get; }

    public int Version { get; }

    /// <summary>The files by their paths. Empty for a list of patches.</summary>
    public FrozenDictionary<string, ListedFile> Files { get; } = FrozenDictionary<string, ListedFile>.Empty;

    public static SignedList Read(string path) => new(File.ReadAllBytes(path), File.ReadAllBytes(path + PublishedList.SignatureEnding));

    /// <summary>Downloads a list. Null when the server has none; any other error is an <see cref="IOException"/>.</summary>
    /// <param name="address">The address of the list. Its signature is beside it.</param>
    /// <param name="timeout">Seconds without progress after which the request fails.</param>
    public static async Task<SignedList?> Fetch(string address, double timeout)
    {
        byte[]?[] answers = await Task.WhenAll(Get(address, timeout), Get(PublishedList.AddressOfSignature(address), timeout));
        if (answers[0] is not { } text) return null;
        try
        {
            return new SignedList(text, answers[1] ?? throw new IOException("The list has no signature."));
        }
        catch (IOException exception)
        {
            throw new IOException($"{Secrets.WithoutQuery(address)} can't be used. {exception.Message}");
        }
    }

    /// <summary>Saves the list with its signature, so that <see cref="Read"/> can load it.</summary>
    public void Save(string path)
    {
        SafeFile.Write(path + PublishedList.SignatureEnding, signature);
        SafeFile.Write(path, Text);
    }

    private static async Task<byte[]?> Get(string address, double timeout)
    {
        using var call = WebCall.Get(address);
        call.Timeout = timeout;
        string? error = await call.SendAsync();
        if (call.Status == 404) return null;
        return error is null ? call.Data.ToArray() : throw new IOException($"{Secrets.WithoutQuery(address)}: {error}", call.Cause);
    }
}
