using System.Security.Cryptography;

namespace UpdateServer;

/// <summary>The pair of keys that updates are signed and checked with.</summary>
public static class PublisherKey
{
    /// <summary>What the public one is called, beside the private one and among the files of the game.</summary>
    public const string PublicFile = "publisher.pem";

    /// <summary>Reads a private key in PEM form. Where there is none, a new pair is made.</summary>
    public static ECDsa Load(string file)
    {
        var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        if (!File.Exists(file))
        {
            WritePrivate(file, key.ExportPkcs8PrivateKeyPem());
        }
        else
        {
            string text = File.ReadAllText(file);
            if (!text.Contains("PRIVATE KEY", StringComparison.Ordinal)) throw new CryptographicException($"{file} is no private key.");
            key.ImportFromPem(text);
        }

        File.WriteAllText(Path.Combine(Path.GetDirectoryName(Path.GetFullPath(file))!, PublicFile), key.ExportSubjectPublicKeyInfoPem());
        return key;
    }

    /// <summary>Nobody else may read it, not even for a moment.</summary>
    private static void WritePrivate(string file, string text)
    {
        var own = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) own.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using var writer = new StreamWriter(file, own);
        writer.Write(text);
    }
}
