using System.Security.Cryptography;
using Startup;

namespace UpdateServer;

/// <summary>Compares what players have with what was built, and gives them what changed. The first time, it notes what the package brings.</summary>
/// <param name="game">The packed game.</param>
/// <param name="program">The built program, with the game's code beside it.</param>
/// <param name="site">Where it is published.</param>
public sealed class Publisher(string game, string program, Site site)
{
    private readonly ScriptShelf scripts = new(site);
    private readonly CodeShelf code = new(site);
    private readonly BundleShelf bundles = new(site);
    private readonly KitShelf? kits = KitShelf.IsWanted(game) ? new KitShelf(site, game) : null;

    /// <summary>What players download now, by its address.</summary>
    public Dictionary<string, ListedFile> News { get; } = [];

    /// <summary>The lists that players are told by.</summary>
    public IEnumerable<string> Lists => [scripts.List, code.List, bundles.List, bundles.PatchList, .. kits?.Lists ?? []];

    /// <summary>Tells what was published, a line for each kind.</summary>
    public IEnumerable<string> Publish(PatchKind kind)
    {
        string[] told = [PublishScripts(), PublishCode(), PublishBundles(kind)];
        site.Announce();
        return kits is null ? told : [.. told, kits.Publish(Packaged("version.json", "clientVer"))];
    }

    /// <summary>Fetches everything as a client would, and throws an <see cref="IOException"/> when that gets something else.</summary>
    public async Task Check()
    {
        foreach (string list in Lists)
            if (await SignedList.Fetch(list, patience: 5) is null) throw new IOException($"There is nothing at {list}.");
        string folder = Directory.CreateTempSubdirectory("published-").FullName;
        try
        {
            var batch = new DownloadBatch(atOnce: 8) { MostFailures = 2 };
            int number = 0;
            foreach (var (address, file) in News) batch.Add(new WantedFile(address, address, Path.Combine(folder, $"{number++}"), file.Digest, file.Size));
            if (!await batch.Run()) throw new IOException("Players can't fetch all of it.");
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>The number of what is in the package. All that is published is counted on from there.</summary>
    private int Packaged(string file, string name) => int.TryParse(Site.ReadSettings(Path.Combine(game, file))[name]?.ToString(), out int number) ? number : 0;

    private string PublishScripts()
    {
        var built = ScriptShelf.Read(game);
        var records = new FileRecords();
        foreach (var (name, content) in built) records.Add(name, content);
        int packaged = Packaged("lua_info.json", "luaVer");
        if (site.Find(scripts.List) is not { } known)
        {
            scripts.Write(built, packaged);
            return $"Scripts: noted those of the package, {packaged}.";
        }

        var changes = records.ChangesSince(new FileRecords(known.Files));
        if (changes.Count == 0) return "Scripts: nothing new.";
        int version = Math.Max(packaged, known.Version) + 1;
        scripts.Write(built, version);
        return Tell("Scripts", version, changes, scripts.AddressOf);
    }

    private string PublishCode()
    {
        var built = CodeShelf.Read(program);
        int packaged = Packaged("version.json", "clientVer");
        var known = site.Find(code.List);
        if (known is null || known.Version < packaged)
        {
            code.Write(program, built, built, packaged);
            return $"Code: noted that of the package, {packaged}.";
        }

        var changes = built.ChangesSince(new FileRecords(known.Files));
        if (changes.Count == 0) return "Code: nothing new.";
        if (CodeShelf.FindForeign(program, changes).FirstOrDefault() is { } foreign)
            return $"Code: not published. {foreign} has changed, which the program has itself: players need a new package for that, with a higher clientVer in its version.json.";
        code.Write(program, built, changes, known.Version + 1);
        return Tell("Code", known.Version + 1, changes, code.AddressOf);
    }

    private string PublishBundles(PatchKind kind)
    {
        var built = BundleShelf.Read(game);
        int packaged = Packaged("res_info.json", "resVer");
        if (bundles.Find() is not { } known)
        {
            bundles.WriteAll(game, built, built, packaged);
            return $"Resources: noted those of the package, {packaged}.";
        }

        int version = Math.Max(packaged, Math.Max(site.Find(bundles.List)!.Version, site.Find(bundles.PatchList)?.Version ?? 0));
        var changes = built.ChangesSince(known);
        if (changes.Count == 0) return "Resources: nothing new.";
        if (kind.Time == PatchTime.Release)
        {
            bundles.AddPatch(game, changes, ++version, kind);
            return Tell("Resources, ahead of their release", version, changes, name => bundles.AddressOf($"{version}", name));
        }

        foreach (var (name, file) in bundles.Release())
            if (file.Digest.Length == 0) known.Remove(name);
            else known[name] = file;
        var rest = built.ChangesSince(known);

        // What exists already, and the list of all, has to fit together at every moment. Only new bundles can come later.
        var extra = kind.Time == PatchTime.Play ? new FileRecords(rest.Where(file => !known.ContainsKey(file.Key))) : [];
        foreach (string name in extra.Keys) rest.Remove(name);
        string told = "";
        if (rest.Count > 0) told = Add(rest, kind with { Time = PatchTime.Login });
        if (extra.Count > 0) told = $"{told}\n{Add(extra, kind)}".Trim();
        bundles.WriteAll(game, built, changes, version);
        return told.Length > 0 ? told : "Resources: what was downloaded ahead is released.";

        string Add(FileRecords files, PatchKind type)
        {
            string patch = $"{++version}";
            bundles.AddPatch(game, files, version, type);
            return Tell(type.Time == PatchTime.Play ? "Resources during play" : "Resources", version, files, name => bundles.AddressOf(patch, name));
        }
    }

    private string Tell(string what, int version, FileRecords changes, Func<string, string> addressOf)
    {
        var coming = changes.Where(static file => file.Value.Digest.Length > 0).ToArray();
        foreach (var (name, file) in coming) News[addressOf(name)] = file;
        return $"{what}: {version}, with {coming.Length} new or changed files of {coming.Sum(static file => file.Value.Size) / 1024.0:0.0} KB.";
    }
}
