using System.Net;
using System.Security.Cryptography;

namespace GameServer;

/// <summary>The key that clients encrypt their first message for. It is made once, and never leaves its folder.</summary>
internal static class ServerKey
{
    /// <summary>The length that the clients of this game know.</summary>
    private const int Bits = 1024;

    public static RSA LoadOrCreate(string folder)
    {
        Directory.CreateDirectory(folder);
        string file = Path.Combine(folder, "server_key.pem");
        var key = RSA.Create(Bits);
        if (File.Exists(file)) Load(key, file);
        else Save(file, key.ExportPkcs8PrivateKeyPem());
        return key;
    }

    /// <summary>Puts beside the key what clients have to know: the other half of it, where the server is, and who keeps what players say.</summary>
    public static void TellClients(string folder, RSA key, IPEndPoint address, string voices)
    {
        if (address.Address.Equals(IPAddress.Any)) address = new IPEndPoint(IPAddress.Loopback, address.Port);
        string file = Path.Combine(folder, "client_settings.json");
        File.WriteAllText($"{file}.new", $$"""{ "GameServer": "{{address}}", "VoiceServer": "{{voices}}", "RsaServerPublicKey": "{{Convert.ToBase64String(key.ExportSubjectPublicKeyInfo())}}" }""");
        File.Move($"{file}.new", file, overwrite: true);
    }

    private static void Load(RSA key, string file)
    {
        try
        {
            key.ImportFromPem(File.ReadAllText(file));
        }
        catch (ArgumentException)
        {
            throw new InvalidDataException($"{file} holds no key. A new one is made when it is gone.");
        }
    }

    /// <summary>A server that ends meanwhile leaves no half of a key.</summary>
    private static void Save(string file, string key)
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var writer = new StreamWriter($"{file}.new", options)) writer.Write(key);
        File.Move($"{file}.new", file);
    }
}
