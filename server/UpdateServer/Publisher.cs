using KX.Manager;
using Startup;

namespace UpdateServer;

/// <summary>
/// Publishes an edition: compares the built game with the published one and writes the changes. The first time, it only records the content
/// of the package.
/// </summary>
/// <remarks>
/// The edition is written to a draft, which replaces the last edition in one step. If anything fails before that, players keep the last one.
/// </remarks>
public sealed class Publisher
{
    private readonly string game, program;
    private readonly Site site;
    private readonly PublishedScripts scripts;
    private readonly PublishedCode code;
    private readonly PublishedBundles bundles;
    private readonly KitChannels? kits;

    private readonly Dictionary<string, byte[]> builtScripts;
    private readonly FileRecords builtCode, builtBundles;

    /// <summary>The new, changed and deleted files since the last edition. Null if nothing was published for this build before.</summary>
    private readonly FileRecords? changedScripts, changedCode, changedBundles;

    /// <summary>Reads the built game, and compares it with the files that the site has published.</summary>
    /// <param name="game">The folder of the packed game.</param>
    /// <param name="program">The folder of the built program, which has the game's code in its subfolder "client".</param>
    /// <param name="site">The site to publish to.</param>
    public Publisher(string game, string program, Site site)
    {
        (this.game, this.program, this.site) = (game, program, site);
        (scripts, code, bundles) = (new PublishedScripts(site), new PublishedCode(site), new PublishedBundles(site));
        kits = KitChannels.IsWanted(game) ? new KitChannels(site, game) : null;
        (builtScripts, builtCode, builtBundles) = (PublishedScripts.Read(game), PublishedCode.Read(program), PublishedBundles.Read(game));
        changedScripts = Compare(PublishedScripts.ListOf(builtScripts), site.Find(scripts.List)?.Files);
        changedCode = Compare(builtCode, site.Find(code.List)?.Files);
        changedBundles = Compare(builtBundles, bundles.Find());

        static FileRecords? Compare(FileRecords built, IEnumerable<KeyValuePair<string, ListedFile>>? known) => known is null ? null : built.ChangesSince(new FileRecords(known));
    }

    /// <summary>The files that players will download, keyed by their URL in the draft. Empty before <see cref="Publish"/>.</summary>
    public Dictionary<string, ListedFile> ChangedFiles { get; } = [];

    /// <summary>The addresses at which a package made now looks for updates. They must work as long as it is in use.</summary>
    public string[] PackageAddresses => kits?.Addresses ?? [site.Addresses.Root];

    /// <summary>The addresses of the lists that an edition consists of.</summary>
    private IEnumerable<string> Lists =>
        [scripts.List, code.List, bundles.List, bundles.PatchList, .. Enumerable.Range(1, PackagePlan.Read(game).Later.Length).Select(site.Addresses.SubPackage)];

    /// <summary>
    /// Publishes all changes and returns the lines of a summary. Throws an <see cref="ArgumentException"/> or <see cref="IOException"/> if
    /// players could not use them.
    /// </summary>
    /// <param name="kind">How clients install the changed bundles.</param>
    public async Task<IEnumerable<string>> Publish(PatchKind kind)
    {
        Validate(kind);
        await site.CheckAddress(site.Addresses.Root);
        if (kits is not null)
        {
            kits.CheckLists();
            await kits.CheckAddresses();
        }

        List<string> summary;
        int edition;
        try
        {
            site.BeginDraft();
            summary = [PublishScripts(), PublishCode(), PublishBundles(kind)];
            await VerifyDownload();
            edition = SignEdition();
            site.SaveSettings();
            site.Commit();
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            throw new IOException($"Nothing was published. {exception.Message}", exception);
        }
        finally
        {
            site.DiscardDraft();
        }

        if (kits is null) return summary;
        summary.Add(kits.Publish(edition));
        foreach (string list in kits.Lists) await VerifyDownload(list);
        return summary;
    }

    /// <summary>Throws an <see cref="ArgumentException"/> if players could not use the edition. Called before anything is published.</summary>
    private void Validate(PatchKind kind)
    {
        string errorFile = $"{Path.TrimEndingDirectorySeparator(game)}.mistakes";
        if (File.Exists(errorFile)) throw new ArgumentException($"Nothing was published. The game was packed with errors:\n{File.ReadAllText(errorFile).TrimEnd()}");
        if (PublishedCode.FindProgramChanges(program, changedCode ?? []).FirstOrDefault() is { } changedFile)
            throw new ArgumentException($"""
                Nothing was published. {changedFile} has changed. It is also part of the installed program, which updates can't replace: players need a new package, with another buildVer in its version.json.
                Another SDK changes it, too, and so does an ahead-of-time compilation that was cut short on a busy machine: then run ./play again.
                """);
        if (PublishedCode.FindMismatch(program, builtCode) is { } mismatch)
            throw new ArgumentException($"Nothing was published. {mismatch} in {program} is not the one in its folder client, so the program could not run the code. Delete the folder artifacts, and build anew with ./play.");
        if (kind.Asking == PatchPrompt.Ask && (changedScripts is { Count: > 0 } || changedCode is { Count: > 0 }))
            throw new ArgumentException("Nothing was published. Players can only decline resources, and there are new scripts or new code that may need them. Publish without --ask.");
        if ((PublishedPatches.FindProblem(game, program) ?? PublishedPatches.FindUnrevokedPatches(changedBundles)) is { } problem) throw new ArgumentException($"Nothing was published. {problem}");
        if ((kits is null ? KitChannels.FindAbandonedChannel(site) : kits.FindForeignChannel()) is { } channel) throw new ArgumentException($"Nothing was published. {channel}");

        string known = $"{site.Settings["androidMainUrl"]}";
        if (known.Length > 0 && !Site.IsOnlyHere(known) && Site.IsOnlyHere(site.Addresses.Root))
            throw new ArgumentException($"Nothing was published. Only this machine reaches {site.Addresses.Root}, and players get their updates from {known}.");

        string build = site.Package.buildVer ?? "", requiredBuild = $"{site.Settings["appVersion"]}", offeredVersion = $"{site.Settings["apkVersion"]}";
        if (requiredBuild.Length > 0 && requiredBuild != build)
            throw new ArgumentException($"Nothing was published. The appVersion in update.json sends all players to the build {requiredBuild}, and this package is of the build {build}.");
        if (PkgVersion.IsOlder(site.Package.version, offeredVersion))
            throw new ArgumentException($"Nothing was published. update.json offers the package {offeredVersion}, so players of {site.Package.version} get no more updates.");
    }

    /// <summary>
    /// Downloads all lists and changed files of the draft as a client would, and throws an <see cref="IOException"/> if any is missing or damaged.
    /// </summary>
    private async Task VerifyDownload()
    {
        foreach (string list in Lists) await VerifyDownload(list);
        string folder = Directory.CreateTempSubdirectory("published-").FullName;
        try
        {
            var batch = new DownloadBatch(maxConcurrent: 8) { MaxFailures = 2 };
            int number = 0;
            foreach (var (address, file) in ChangedFiles) batch.Add(new WantedFile(address, address, Path.Combine(folder, $"{number++}"), file.Digest, file.Size));
            if (!await batch.Run()) throw new IOException("Players could not download all files.");
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    private static async Task VerifyDownload(string list)
    {
        if (await SignedList.Fetch(list, timeout: 15) is null) throw new IOException($"Players could not download {list}.");
    }

    /// <summary>
    /// Signs the digests of all file lists as the new edition. Returns its number, or that of the last edition if no list has changed.
    /// </summary>
    private int SignEdition()
    {
        var lists = new FileRecords();
        foreach (string list in Lists) lists.Add(site.Addresses.NameOf(list), site.Find(list)!.Text);
        var last = site.Find(site.Addresses.Edition);
        string history = site.History ?? $"{Guid.NewGuid():N}";
        if (last is not null && site.History is not null && lists.ChangesSince(new FileRecords(last.Files)).Count == 0) return last.Version;
        int version = (last?.Version ?? 0) + 1;
        site.WriteSigned(site.Addresses.Edition, lists.ToJson(version, site.Find(code.List)!.Version, history));
        return version;
    }

    /// <summary>Reads a version by its name from a file of the packed game; 0 if it has none. Published versions continue from there.</summary>
    private int ReadPackagedVersion(string file, string name) => int.TryParse(Site.ReadSettings(Path.Combine(game, file))[name]?.ToString(), out int number) ? number : 0;

    private string PublishScripts()
    {
        int packaged = ReadPackagedVersion("lua_info.json", "luaVer");
        if (changedScripts is null)
        {
            scripts.Write(builtScripts, packaged);
            return $"Scripts: recorded those of the package, {packaged}.";
        }

        if (changedScripts.Count == 0) return "Scripts: nothing new.";
        int version = Math.Max(packaged, site.Find(scripts.List)!.Version) + 1;
        scripts.Write(builtScripts, version);
        return Summarize("Scripts", version, changedScripts, scripts.AddressOf);
    }

    private string PublishCode()
    {
        int packaged = site.Package.clientVer;
        if (changedCode is null)
        {
            code.Write(program, builtCode, builtCode, packaged);
            return $"Code: recorded that of the package, {packaged}.";
        }

        if (changedCode.Count == 0) return "Code: nothing new.";
        int version = Math.Max(packaged, site.Find(code.List)!.Version) + 1;
        code.Write(program, builtCode, changedCode, version);
        return Summarize("Code", version, changedCode, code.AddressOf);
    }

    private string PublishBundles(PatchKind kind)
    {
        int packaged = ReadPackagedVersion("res_info.json", "resVer");
        if (changedBundles is null)
        {
            bundles.WriteAll(game, builtBundles, builtBundles, packaged);
            return $"Resources: recorded those of the package, {packaged}.";
        }

        // The division into sub-packages may have changed even if no bundle has.
        if (changedBundles.Count == 0 || kind.Time == PatchTime.Release) bundles.RewriteLists(game);
        int version = Math.Max(packaged, Math.Max(site.Find(bundles.List)!.Version, site.Find(bundles.PatchList)?.Version ?? 0));
        if (changedBundles.Count == 0) return "Resources: nothing new.";
        if (kind.Time == PatchTime.Release)
        {
            bundles.AddPatch(game, changedBundles, ++version, kind);
            return Summarize("Resources, ahead of their release", version, changedBundles, name => bundles.AddressOf($"{version}", name));
        }

        var known = bundles.Find()!;
        foreach (var (name, file) in bundles.Release())
            if (file.Digest.Length == 0) known.Remove(name);
            else known[name] = file;
        var rest = builtBundles.ChangesSince(known);

        // Published bundles must match the list of all bundles at any time. So only new ones can be downloaded during play.
        var extra = kind.Time == PatchTime.Play ? new FileRecords(rest.Where(file => !known.ContainsKey(file.Key))) : [];
        foreach (string name in extra.Keys) rest.Remove(name);
        string summary = "";
        if (rest.Count > 0) summary = Add(rest, kind with { Time = PatchTime.Login });
        if (extra.Count > 0) summary = $"{summary}\n{Add(extra, kind)}".Trim();
        bundles.WriteAll(game, builtBundles, changedBundles, version);
        return summary.Length > 0 ? summary : "Resources: released those that were downloaded ahead.";

        string Add(FileRecords files, PatchKind type)
        {
            string patch = $"{++version}";
            bundles.AddPatch(game, files, version, type);
            return Summarize(type.Time == PatchTime.Play ? "Resources during play" : "Resources", version, files, name => bundles.AddressOf(patch, name));
        }
    }

    private string Summarize(string subject, int version, FileRecords changes, Func<string, string> addressOf)
    {
        var downloads = changes.Where(static file => file.Value.Digest.Length > 0).ToArray();
        foreach (var (name, file) in downloads) ChangedFiles[addressOf(name)] = file;
        return $"{subject}: {version}, with {downloads.Length} new or changed files of {downloads.Sum(static file => file.Value.Size) / 1024.0:0.0} KB.";
    }
}
