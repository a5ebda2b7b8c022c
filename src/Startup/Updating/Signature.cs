using System.Security.Cryptography;

namespace Startup;

/// <summary>Verifies that a download was signed by the publisher.</summary>
/// <remarks>Signatures are ECDSA over SHA-256; the publisher keeps the private key, the game holds the public one.</remarks>
public static class Signature
{
    /// <summary>Whether a signature of content is valid for a public key in PEM format. False also when either is malformed.</summary>
    public static bool IsValid(ReadOnlySpan<byte> content, ReadOnlySpan<byte> signature, string publicKey)
    {
        try
        {
            using var key = ECDsa.Create();
            key.ImportFromPem(publicKey);
            return key.VerifyData(content, signature, HashAlgorithmName.SHA256);
        }
        catch (Exception exception) when (exception is CryptographicException or ArgumentException)
        {
            Log.Error($"The public key for signatures can't be used: {exception.Message}");
            return false;
        }
    }
}
