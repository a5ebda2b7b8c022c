namespace Startup;

/// <summary>Lists of files with their digests, as the publisher signed them. No updater installs by any other list.</summary>
/// <remarks>
/// The signature lies beside its list, under the same name with <see cref="SignatureEnding"/>. The key to check it with comes
/// with the game as "publisher.pem"; without one, nothing that was downloaded counts as genuine.
/// </remarks>
public static class PublishedList
{
    public const string SignatureEnding = ".sig";

    private const string KeyFile = "publisher.pem";
    private const int SignatureLength = 64;

    public static bool IsGenuine(ReadOnlySpan<byte> list, ReadOnlySpan<byte> signature)
    {
        if (PackagedFiles.TryFind(KeyFile, out string? key)) return Signature.IsValid(list, signature, File.ReadAllText(key));
        Log.Error($"No update can be checked: {KeyFile} is not among the files of the game.");
        return false;
    }

    /// <summary>The same for a file that ends with its signature. Gives what stands before that.</summary>
    public static bool TryOpen(byte[] signed, out byte[] content)
    {
        int length = Math.Max(0, signed.Length - SignatureLength);
        content = signed[..length];
        return length > 0 && IsGenuine(content, signed.AsSpan(length));
    }

    /// <summary>The address of the signature that belongs to a list; a query stays behind it.</summary>
    public static string AddressOfSignature(string list)
    {
        int query = list.IndexOf('?');
        return query < 0 ? list + SignatureEnding : list.Insert(query, SignatureEnding);
    }
}
