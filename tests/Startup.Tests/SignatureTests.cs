/*
 * Checks the two ways to verify downloaded content: the digest of a file and the ECDSA signature
 * of a byte array, each with matching and altered input.
 */
using System.Security.Cryptography;

namespace Startup.Tests;

public sealed class SignatureTests
{
    [Fact]
    public void A_file_matches_its_digest_in_any_letter_case()
    {
        string file = Path.GetTempFileName();
        File.WriteAllText(file, "abc");
        // Both digests are of the text "abc": 32 hex digits for MD5 here, 64 for SHA-256 in the
        // next check.
        Assert.True(Digest.Matches(file, "900150983CD24FB0D6963F7D28E17F72"));
        Assert.True(Digest.Matches(file, "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad"));
        // Differs from the right digest only in its last digit.
        Assert.False(Digest.Matches(file, "900150983cd24fb0d6963f7d28e17f73"));
        File.Delete(file);
        // A missing file gives false instead of an exception.
        Assert.False(Digest.Matches(file, "900150983cd24fb0d6963f7d28e17f72"));
    }

    [Fact]
    public void Only_content_with_a_valid_signature_is_accepted()
    {
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        using var other = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        byte[] content = [1, 2, 3];
        byte[] signature = key.SignData(content, HashAlgorithmName.SHA256);
        string publicKey = key.ExportSubjectPublicKeyInfoPem();

        Assert.True(Signature.IsValid(content, signature, publicKey));
        Assert.False(Signature.IsValid([1, 2, 4], signature, publicKey));
        Assert.False(Signature.IsValid(content, signature, other.ExportSubjectPublicKeyInfoPem()));
        // An empty signature or key also gives false and must not throw.
        Assert.False(Signature.IsValid(content, [], publicKey));
        Assert.False(Signature.IsValid(content, signature, ""));
    }
}
