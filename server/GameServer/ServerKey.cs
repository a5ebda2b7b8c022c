using System.Security.Cryptography;
using System.Text.Json;

namespace GameServer;

/// <summary>The key that clients encrypt their first message for. It is made once, and never leaves its folder.</summary>
internal static class ServerKey
{
    /// <summary>The length that the clients of this game know.</summary>
    private const int Bits = 1024;

    public static RSA LoadOrCreate(string folder)
    {
        string file = Path.Combine(folder, "server_key.pem");
        var key = RSA.Create(Bits);
        if (File.Exists(file)) key.ImportFromPem(File.ReadAllText(file));
        else Save(file, key.ExportPkcs8PrivateKeyPem());
        TellClients(folder, key);
        return key;
    }

    private static void Save(string file, string key)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        var forOwner = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write, UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite };
        using var writer = new StreamWriter(file, forOwner);
        writer.Write(key);
    }

    /// <summary>Writes the settings with which clients find this server trustworthy.</summary>
    private static void TellClients(string folder, RSA key)
    {
        var settings = new Dictionary<string, string> { ["RsaServerPublicKey"] = Convert.ToBase64String(key.ExportSubjectPublicKeyInfo()) };
        File.WriteAllText(Path.Combine(folder, "client_settings.json"), JsonSerializer.Serialize(settings));
    }
}
