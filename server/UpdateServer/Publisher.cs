using System.IO.Compression;
using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace UpdateServer;

/// <summary>Puts a version of the game's scripts where clients look for it, with the publisher's signature.</summary>
public sealed class Publisher(string folder, ECDsa key)
{
    private const string Scripts = "lua64";

    /// <summary>Reads a private key in PEM form. Where there is none, a new pair is made.</summary>
    public static ECDsa LoadKey(string file)
    {
        var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        if (File.Exists(file))
        {
            key.ImportFromPem(File.ReadAllText(file));
            return key;
        }

        // Nobody else may read it, not even for a moment.
        var own = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) own.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var writer = new StreamWriter(file, own)) writer.Write(key.ExportPkcs8PrivateKeyPem());
        File.WriteAllText(Path.Combine(Path.GetDirectoryName(Path.GetFullPath(file))!, "publisher.pem"), key.ExportSubjectPublicKeyInfoPem());
        return key;
    }

    /// <param name="game">The folder of the packed game, whose build the scripts are for.</param>
    /// <param name="version">A number that no version had before.</param>
    /// <param name="address">Where clients reach this folder.</param>
    public void PublishScripts(string game, int version, string address)
    {
        var site = new Site(folder, key, game, address);
        if (int.TryParse(site.Settings["luaVersion"]?.ToString(), out int newest) && newest >= version)
            throw new ArgumentException($"Players have version {newest} already, and would not take {version}.");

        // The entry without a name tells of the list itself. Clients take no older one than they have.
        var list = new JsonObject { [""] = new JsonObject { ["version"] = version } };
        using (var zip = ZipFile.OpenRead(Path.Combine(game, $"{Scripts}.zip")))
        {
            foreach (var entry in zip.Entries.Where(static entry => entry.Name.Length > 0 && entry.FullName != $"{Scripts}_files.json"))
            {
                byte[] content = new byte[entry.Length];
                using (var packed = entry.Open()) packed.ReadExactly(content);
                Site.Write(site.PathOf(site.Addresses.Script(Scripts, entry.FullName)), content);
                list[entry.FullName] = new JsonObject { ["md5"] = Convert.ToHexStringLower(MD5.HashData(content)), ["size"] = content.Length };
            }
        }

        site.WriteSigned(site.PathOf(site.Addresses.ScriptList(Scripts)), JsonSerializer.SerializeToUtf8Bytes(list));
        site.Settings["luaVersion"] = version;
        site.Announce();
    }
}
