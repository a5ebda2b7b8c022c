using System.Net;
using System.Security.Cryptography;
using System.Text;

namespace GameServer;

/// <summary>The server's private RSA key. Clients encrypt their first message with its public key.</summary>
/// <remarks>Each package of the game holds the public key, so a server that loses its private key locks out all players.</remarks>
internal static class ServerKey
{
    /// <summary>The length of the key in bits, as the network protocol requires.</summary>
    private const int Bits = 1024;

    /// <summary>Loads the key from server_key.pem in a folder. Without that file, creates a key and saves it there.</summary>
    /// <exception cref="InvalidDataException">The file contains no private key.</exception>
    public static RSA LoadOrCreate(string folder, LogWriter log)
    {
        Directory.CreateDirectory(folder);
        string file = Path.Combine(folder, "server_key.pem");
        var key = RSA.Create(Bits);
        if (File.Exists(file))
        {
            Load(key, file);
        }
        else
        {
            Save(file, key.ExportPkcs8PrivateKeyPem());
            log.Write($"Created a new key: {Path.GetFullPath(file)}. Keep a copy of it. Clients that were packaged for another key can't connect, and need a new package.");
        }

        return key;
    }

    /// <summary>
    /// Writes client_settings.json for packages of the game: the public key, and the addresses of the server and of the voice recordings.
    /// </summary>
    public static void WriteClientSettings(string folder, RSA key, IPEndPoint address, string voices)
    {
        if (address.Address.Equals(IPAddress.Any)) address = new IPEndPoint(IPAddress.Loopback, address.Port);
        string file = Path.Combine(folder, "client_settings.json");
        string settings = $$"""{ "GameServer": "{{address}}", "VoiceServer": "{{voices}}", "RsaServerPublicKey": "{{Convert.ToBase64String(key.ExportSubjectPublicKeyInfo())}}" }""";
        // Unchanged settings are not written, so that a restart also works with a full disk.
        if (File.Exists(file) && File.ReadAllText(file) == settings) return;
        File.WriteAllText($"{file}.new", settings);
        File.Move($"{file}.new", file, overwrite: true);
    }

    private static void Load(RSA key, string file)
    {
        try
        {
            key.ImportFromPem(File.ReadAllText(file));
            // Throws if the file only has a public key, which can be imported as well.
            key.ExportParameters(includePrivateParameters: true);
        }
        catch (Exception exception) when (exception is ArgumentException or CryptographicException)
        {
            throw new InvalidDataException($"{file} is damaged: it contains no private key. Restore your copy. If you have none, delete the file, and the server creates a new key; all players need a new package then.");
        }
    }

    /// <summary>
    /// Writes the key to a temporary file, flushes that to the disk, and then renames it. So neither a crash nor a power failure leaves
    /// half a key.
    /// </summary>
    private static void Save(string file, string key)
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var stream = new FileStream($"{file}.new", options))
        {
            stream.Write(Encoding.ASCII.GetBytes(key));
            stream.Flush(flushToDisk: true);
        }

        File.Move($"{file}.new", file);
    }
}
