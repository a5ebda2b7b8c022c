using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Nodes;
using Startup;

namespace UpdateServer;

/// <summary>Publishes asset bundles: as patches for complete packages, and as single files for small packages.</summary>
public sealed class PublishedBundles(Site site)
{
    private const string DiffFile = "diff_info.json";

    /// <summary>The address of the list of all bundles. Digests of bundles in a sub-package end with "|" and the number of the sub-package.</summary>
    public string List => site.Addresses.AllBundles;

    public string PatchList => site.Addresses.PatchList;

    /// <summary>Returns the records of the players' bundles in the folder of a packed game, without those for developers.</summary>
    public static FileRecords Read(string game)
    {
        var plan = PackagePlan.Read(game);
        return new FileRecords(FileRecords.Read(Path.Combine(game, "res_files.json")).Where(file => plan.IsForPlayers(file.Key)));
    }

    /// <summary>Returns the records of the published bundles, or null if nothing was published.</summary>
    public FileRecords? Find() => site.Find(List) is { } list
        ? new FileRecords(list.Files.Select(static file => KeyValuePair.Create(file.Key, file.Value with { Digest = file.Value.Digest.Split('|')[0] })))
        : null;

    public string AddressOf(string patch, string name) => site.Addresses.PatchFile(patch, name);

    /// <summary>Publishes the changed bundles as a patch for complete packages.</summary>
    /// <param name="game">The folder of the packed game.</param>
    /// <param name="version">The version of the resources after the patch.</param>
    public void AddPatch(string game, FileRecords changes, int version, PatchKind kind)
    {
        string patch = $"{version}";
        foreach (var (name, file) in changes)
            if (file.Digest.Length > 0) site.Write(site.PathOf(AddressOf(patch, name)), Content(game, name));
        byte[] diff = changes.ToJson();
        site.Write(site.PathOf(AddressOf(patch, DiffFile)), diff);

        var list = ReadPatches();
        list.Add(new JsonObject
        {
            ["buildVer"] = patch,
            ["md5"] = Convert.ToHexStringLower(MD5.HashData(diff)),
            ["resVer"] = version,
            ["patchType"] = (int)kind.Time,
            ["updateType"] = (int)kind.Asking,
        });
        site.WriteSigned(PatchList, JsonSerializer.SerializeToUtf8Bytes(list));
    }

    /// <summary>Lets players install the patches that they have downloaded in advance, and returns the files that these patches change.</summary>
    public FileRecords Release()
    {
        var changes = new FileRecords();
        var list = ReadPatches();
        foreach (var patch in list.Where(static patch => (int)patch!["patchType"]! == (int)PatchTime.Release))
        {
            patch!["patchType"] = (int)PatchTime.Login;
            foreach (var (name, file) in FileRecords.Read(site.PathOf(AddressOf(patch["buildVer"]!.ToString(), DiffFile)))) changes[name] = file;
        }

        if (changes.Count > 0) site.WriteSigned(PatchList, JsonSerializer.SerializeToUtf8Bytes(list));
        return changes;
    }

    /// <summary>Writes the changed bundles as single files, and the lists of all bundles, for small packages.</summary>
    /// <param name="game">The folder of the packed game.</param>
    public void WriteAll(string game, FileRecords bundles, FileRecords changes, int version)
    {
        foreach (var (name, file) in changes)
            if (file.Digest.Length > 0) site.Write(site.PathOf(site.Addresses.Bundle(name)), Content(game, name));
        WriteLists(game, bundles, version);
        if (!File.Exists(site.PathOf(PatchList))) site.WriteSigned(PatchList, "[]"u8.ToArray());
        site.Settings["resVersion"] = version;
    }

    /// <summary>Writes the lists of the published bundles again, because the division into sub-packages may have changed.</summary>
    /// <param name="game">The folder of the packed game.</param>
    public void RewriteLists(string game) => WriteLists(game, Find()!, site.Find(List)!.Version);

    private static byte[] Content(string game, string name) => File.ReadAllBytes(Path.Combine(game, "bundles", name));

    private void WriteLists(string game, FileRecords bundles, int version)
    {
        var plan = PackagePlan.Read(game);
        for (int group = 1; group <= plan.Later.Length; group++)
            site.WriteSigned(site.Addresses.SubPackage(group), new FileRecords(bundles.Where(file => plan.SubPackageOf(file.Key) == group)).ToJson(version));
        site.WriteSigned(List, new FileRecords(bundles.Select(file => plan.SubPackageOf(file.Key) is > 0 and var group
            ? KeyValuePair.Create(file.Key, file.Value with { Digest = $"{file.Value.Digest}|{group}" })
            : file)).ToJson(version));
        site.Settings["smallPkgCount"] = plan.Later.Length;
    }

    private JsonArray ReadPatches() => File.Exists(site.PathOf(PatchList)) ? JsonNode.Parse(File.ReadAllText(site.PathOf(PatchList)))!.AsArray() : [];
}

/// <summary>
/// When clients install a patch: before the login, during play, or after its release (downloaded in advance).
/// The numbers are part of the file format.
/// </summary>
public enum PatchTime
{
    Login = 1,
    Play = 2,
    Release = 3,
}

/// <summary>
/// Whether players may decline a download: only with <see cref="Ask"/>. <see cref="Silent"/> and <see cref="Force"/> have the same effect.
/// The numbers are part of the file format.
/// </summary>
public enum PatchPrompt
{
    Ask = 1,
    Silent = 2,
    Force = 3,
}

public readonly record struct PatchKind(PatchTime Time, PatchPrompt Asking);
