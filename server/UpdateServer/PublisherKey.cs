using System.Security.Cryptography;

namespace UpdateServer;

/// <summary>The key pair for signing and verifying updates.</summary>
public static class PublisherKey
{
    /// <summary>The file name of the public key, both next to the private one and among the game's files.</summary>
    public const string PublicFile = "publisher.pem";

    /// <summary>
    /// Reads a private key in PEM format, or creates a new key pair if the file doesn't exist. Also writes the public key next to it.
    /// </summary>
    public static ECDsa Load(string file)
    {
        var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        if (!File.Exists(file))
        {
            WritePrivate(file, key.ExportPkcs8PrivateKeyPem());
        }
        else
        {
            try
            {
                key.ImportFromPem(File.ReadAllText(file));
                // A public key can be imported, too.
                key.ExportParameters(includePrivateParameters: true);
            }
            catch (Exception exception) when (exception is ArgumentException or CryptographicException)
            {
                throw new CryptographicException($"{file} is damaged: it contains no private key. Restore your copy.");
            }
        }

        File.WriteAllText(Path.Combine(Path.GetDirectoryName(Path.GetFullPath(file))!, PublicFile), key.ExportSubjectPublicKeyInfoPem());
        return key;
    }

    /// <summary>Writes the private key to a new file. On Unix, no other user can read it at any time.</summary>
    private static void WritePrivate(string file, string text)
    {
        var own = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) own.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using var writer = new StreamWriter(file, own);
        writer.Write(text);
    }
}
