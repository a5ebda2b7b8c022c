namespace Startup;

/// <summary>Verifies the publisher's signature of file lists and method patches. The game accepts only signed ones.</summary>
/// <remarks>
/// The signature is beside its list, under the same name with <see cref="SignatureEnding"/>. The public key comes with the game as
/// "publisher.pem"; without it, no download is accepted.
/// </remarks>
public static class PublishedList
{
    public const string SignatureEnding = ".sig";

    private const string KeyFile = "publisher.pem";
    private const int SignatureLength = 64;

    public static bool IsGenuine(ReadOnlySpan<byte> list, ReadOnlySpan<byte> signature)
    {
        if (PackagedFiles.TryFind(KeyFile, out string? key)) return Signature.IsValid(list, signature, File.ReadAllText(key));
        Log.Error($"Updates can't be verified: the file {KeyFile} with the public key is missing.");
        return false;
    }

    /// <summary>Splits a file into its content and the signature at its end. Returns whether the signature is valid.</summary>
    public static bool TryOpen(byte[] signed, out byte[] content)
    {
        int length = Math.Max(0, signed.Length - SignatureLength);
        content = signed[..length];
        return length > 0 && IsGenuine(content, signed.AsSpan(length));
    }

    /// <summary>Returns the address of the signature that belongs to a list. A query remains at the end of the address.</summary>
    public static string AddressOfSignature(string list)
    {
        int query = list.IndexOf('?');
        return query < 0 ? list + SignatureEnding : list.Insert(query, SignatureEnding);
    }
}
