using System.Text.Json;
using KX.Manager;

namespace UpdateServer;

/// <summary>Creates the files of an installation package from a packed game, without content for developers.</summary>
public static class GamePackage
{
    /// <summary>Copies a packed game to a folder, without content for developers, and gives the copy a new package id.</summary>
    /// <param name="isSmall">Whether to leave out the sub-packages, which are downloaded during play.</param>
    /// <param name="history">The id of the edition history whose updates the package accepts. Empty to accept any.</param>
    public static void Make(string game, string folder, bool isSmall, string history = "")
    {
        var plan = PackagePlan.Read(game);
        foreach (string file in Directory.EnumerateFiles(game, "*", SearchOption.AllDirectories))
        {
            string name = Path.GetRelativePath(game, file).Replace('\\', '/');
            if (name.StartsWith("bundles/") && !IsIn(name["bundles/".Length..])) continue;
            string target = Path.Combine(folder, name);
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            if (name == PublishedScripts.Archive) PublishedScripts.Pack(game, target);
            else File.Copy(file, target, overwrite: true);
        }

        var version = Site.ReadSettings(Path.Combine(game, "version.json"));
        version["isBase"] = !isSmall;
        (version[nameof(PkgVersion.packageId)], version[nameof(PkgVersion.history)]) = ($"{Guid.NewGuid():N}", history);
        File.WriteAllText(Path.Combine(folder, "version.json"), version.ToJsonString());
        var list = FileRecords.Read(Path.Combine(game, "res_files.json"));
        File.WriteAllBytes(Path.Combine(folder, "res_files.json"), new FileRecords(list.Where(file => IsIn(file.Key))).ToJson());

        bool IsIn(string bundle) => plan.IsForPlayers(bundle) && (!isSmall || plan.SubPackageOf(bundle) == 0);
    }

    /// <summary>
    /// Throws an <see cref="ArgumentException"/> if players could download updates, but one of the game server's addresses only works on this
    /// machine.
    /// </summary>
    /// <param name="updates">The address of the updates.</param>
    /// <param name="server">The client_settings.json that the game server has written.</param>
    public static void CheckServerAddress(string updates, string server)
    {
        // No update could correct the address later.
        foreach (var (name, value) in Site.ReadSettings(server))
            if (Site.IsOnlyHere($"{value}") && !Site.IsOnlyHere(updates))
                throw new ArgumentException($"Nothing was published. {server} has the {name} {value}, which is only valid on this machine. Enter the address for players there.");
    }

    /// <summary>Writes the publisher's key and the addresses of the servers into a package.</summary>
    /// <param name="publicKey">The publisher's public key.</param>
    /// <param name="updates">The address of the updates.</param>
    /// <param name="server">The client_settings.json that the game server has written.</param>
    public static void WriteAddresses(string folder, string publicKey, string updates, string server)
    {
        File.WriteAllText(Path.Combine(folder, PublisherKey.PublicFile), publicKey);
        File.WriteAllText(Path.Combine(folder, "update.txt"), updates);
        string file = Path.Combine(folder, "client_settings.json");
        var settings = Site.ReadSettings(file);
        foreach (var (name, value) in Site.ReadSettings(server)) settings[name] = value?.DeepClone();
        File.WriteAllText(file, settings.ToJsonString(new JsonSerializerOptions { WriteIndented = true }));
    }
}
