using System.IO.Compression;
using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace UpdateServer;

/// <summary>Puts a version of the game's scripts where clients look for it, with the publisher's signature.</summary>
public sealed class Publisher(string folder, ECDsa key)
{
    private const string List = "lua64_files.json";

    /// <summary>Reads a private key in PEM form. Where there is none, a new pair is made.</summary>
    public static ECDsa LoadKey(string file)
    {
        var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        if (File.Exists(file))
        {
            key.ImportFromPem(File.ReadAllText(file));
            return key;
        }

        File.WriteAllText(file, key.ExportPkcs8PrivateKeyPem());
        if (!OperatingSystem.IsWindows()) File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserWrite);
        File.WriteAllText(Path.Combine(Path.GetDirectoryName(Path.GetFullPath(file))!, "publisher.pem"), key.ExportSubjectPublicKeyInfoPem());
        return key;
    }

    /// <param name="game">The folder of the packed game, whose build the scripts are for.</param>
    /// <param name="version">A number that no version had before.</param>
    /// <param name="address">Where clients reach this folder, with a slash at the end.</param>
    public void PublishScripts(string game, int version, string address)
    {
        string configuration = Path.Combine(folder, "update.json");
        var settings = File.Exists(configuration) ? JsonNode.Parse(File.ReadAllText(configuration))!.AsObject() : [];
        if ((int?)settings["luaVersion"] >= version) throw new ArgumentException($"Players have version {settings["luaVersion"]} already, and would not take {version}.");

        string build = JsonNode.Parse(File.ReadAllText(Path.Combine(game, "version.json")))!["buildVer"]!.ToString();
        string place = Path.Combine(folder, "STAB", build, "patchlua");
        // The entry without a name tells of the list itself. Clients take no older one than they have.
        var list = new JsonObject { [""] = new JsonObject { ["version"] = version } };
        using (var zip = ZipFile.OpenRead(Path.Combine(game, "lua64.zip")))
        {
            foreach (var entry in zip.Entries.Where(static entry => entry.FullName != List))
            {
                string file = Path.Combine(place, "lua64patch", entry.FullName);
                Directory.CreateDirectory(Path.GetDirectoryName(file)!);
                entry.ExtractToFile(file, overwrite: true);
                byte[] content = File.ReadAllBytes(file);
                list[entry.FullName] = new JsonObject { ["md5"] = Convert.ToHexStringLower(MD5.HashData(content)), ["size"] = content.Length };
            }
        }

        byte[] signed = JsonSerializer.SerializeToUtf8Bytes(list);
        File.WriteAllBytes(Path.Combine(place, List), signed);
        File.WriteAllBytes(Path.Combine(place, $"{List}.sig"), key.SignData(signed, HashAlgorithmName.SHA256));

        // Last, since from here on clients ask for the rest. What else the publisher wrote there stays.
        (settings["enableUpdater"], settings["luaVersion"], settings["androidMainUrl"]) = (true, version, address);
        File.WriteAllText(configuration, settings.ToJsonString(new JsonSerializerOptions { WriteIndented = true }));
    }
}
