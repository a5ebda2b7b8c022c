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
        string own = Path.Combine(folder, "server_key.pem"), forClients = Path.Combine(folder, "client_settings.json");
        var key = RSA.Create(Bits);
        if (File.Exists(own)) key.ImportFromPem(File.ReadAllText(own));
        else Save(own, key.ExportPkcs8PrivateKeyPem());
        string settings = $$"""{ "RsaServerPublicKey": "{{Convert.ToBase64String(key.ExportSubjectPublicKeyInfo())}}" }""";
        if (!File.Exists(forClients) || File.ReadAllText(forClients) != settings) File.WriteAllText(forClients, settings);
        return key;
    }

    private static void Save(string file, string key)
    {
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using var writer = new StreamWriter(file, options);
        writer.Write(key);
    }
}
