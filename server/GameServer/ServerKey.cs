using System.Net;
using System.Security.Cryptography;
using System.Text;

namespace GameServer;

/// <summary>The server's private key, for which clients encrypt their first message. It never leaves its folder.</summary>
/// <remarks>Each package of the game holds the public key, so a server that has lost its own locks out all players.</remarks>
internal static class ServerKey
{
    /// <summary>The length that the clients of this game know.</summary>
    private const int Bits = 1024;

    /// <exception cref="InvalidDataException">The file holds no private key.</exception>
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
            log.Write($"Made a new key: {Path.GetFullPath(file)}. Keep a copy of it. Games that were packaged for another key can't connect, and need a new package.");
        }

        return key;
    }

    /// <summary>Writes what clients need to know beside the key: the public key, and the addresses of the server and of its recordings.</summary>
    public static void TellClients(string folder, RSA key, IPEndPoint address, string voices)
    {
        if (address.Address.Equals(IPAddress.Any)) address = new IPEndPoint(IPAddress.Loopback, address.Port);
        string file = Path.Combine(folder, "client_settings.json");
        string settings = $$"""{ "GameServer": "{{address}}", "VoiceServer": "{{voices}}", "RsaServerPublicKey": "{{Convert.ToBase64String(key.ExportSubjectPublicKeyInfo())}}" }""";
        // A server that starts again at its old address needs no room on the disk.
        if (File.Exists(file) && File.ReadAllText(file) == settings) return;
        File.WriteAllText($"{file}.new", settings);
        File.Move($"{file}.new", file, overwrite: true);
    }

    private static void Load(RSA key, string file)
    {
        try
        {
            key.ImportFromPem(File.ReadAllText(file));
            // A public key can be imported, too.
            key.ExportParameters(includePrivateParameters: true);
        }
        catch (Exception exception) when (exception is ArgumentException or CryptographicException)
        {
            throw new InvalidDataException($"{file} is damaged: it holds no private key. Put your copy of it there. If you have none, delete the file, and the server makes a new key; all players need a new package then.");
        }
    }

    /// <summary>Writes the key to the disk before it gets its name, so that neither a killed server nor a power failure leaves half of it.</summary>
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
