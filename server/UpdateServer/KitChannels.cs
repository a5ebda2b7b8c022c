using System.Globalization;
using System.IO.Compression;
using System.Security.Cryptography;
using System.Text.Json;
using KX.Manager;
using Startup;

namespace UpdateServer;

/// <summary>Copies a site's files to the channels from which the publisher's update kits download, under the names that the kits expect.</summary>
public sealed class KitChannels
{
    /// <summary>The file whose presence in a packed game enables the publisher's update kits.</summary>
    private const string SwitchFile = "surgel.txt";

    private const string ConfigurationFile = "surgel_torrin_config.json", VersionFile = "TorrinVersion.json", SettingsFile = $"{Kind}/STAB.json";
    private const string Source = "source", Kind = "STAB", Scripts = $"{Kind}/lua/", Bundles = $"{Kind}/bundles/", Code = $"{Kind}/Velmora/";

    /// <summary>The fields in a channel's files with the build and the flag of the package that owns the channel.</summary>
    private const string OwnerBuild = nameof(PkgVersion.buildVer), OwnerFlag = nameof(PkgVersion.flag);

    private readonly Site site;
    private readonly string updateKit, downloadKit;

    /// <summary>Reads the channels of the update kits from the packed game. Only for games with kits: see <see cref="IsWanted"/>.</summary>
    /// <param name="site">The site whose files are copied.</param>
    /// <param name="game">The folder of the packed game.</param>
    public KitChannels(Site site, string game)
    {
        this.site = site;
        string flag = site.Package.flag ?? "";
        var channel = Site.ReadSettings(Path.Combine(game, ConfigurationFile))[flag] ?? throw new JsonException($"{ConfigurationFile} has no entry for the flag \"{flag}\".");
        (updateKit, downloadKit) = ($"{NumberOf("surgel_ChannelId")}/{Source}", $"{NumberOf("torrin_ChannelId")}");
        Addresses = [.. ((string[])[$"{channel["surgel_url"]}", $"{channel["torrin_url"]}"]).Distinct()];

        // Returns the number of a kit's channel. Throws if there is no valid one: clients would use channel 0 then.
        uint NumberOf(string name) => uint.TryParse($"{channel[name]}", NumberStyles.None, CultureInfo.InvariantCulture, out uint number) && number > 0
            ? number
            : throw new JsonException($"{ConfigurationFile} needs a number above 0 as {name}.");
    }

    /// <summary>The addresses at which the update kits of this package look for updates.</summary>
    public string[] Addresses { get; }

    public IEnumerable<string> Lists => [AddressOf(updateKit), AddressOf(downloadKit)];

    public static bool IsWanted(string game) => File.Exists(Path.Combine(game, SwitchFile));

    /// <summary>
    /// Returns an error message if a kit channel belongs to another build, or isn't the one that players of this build use; otherwise null.
    /// </summary>
    public string? FindForeignChannel()
    {
        string build = site.Package.buildVer!;
        foreach (var (channel, file) in new[] { (updateKit, SettingsFile), (downloadKit, VersionFile) })
        {
            string number = channel.Split('/')[0], folder = channel[number.Length..];
            if (OwnerOf(site, channel, file) is { Build: var owner } && owner != build)
                return $"The channel {number} belongs to the build {owner}, whose players would receive the build {build}. Enter other channels in {ConfigurationFile}.";
            if (FindChannels(site).FirstOrDefault(other => other != number && IsOwn(site, other + folder, file)) is { } known)
                return $"Players of the build {build} ask at the channel {known}, and would not receive updates from the channel {number}. Enter {known} in {ConfigurationFile} again, or create a new package with another buildVer.";
        }

        return null;
    }

    /// <summary>
    /// For games without kits: returns an error message if the build had kits before, whose channel players still ask for updates; otherwise null.
    /// </summary>
    public static string? FindAbandonedChannel(Site site) => FindChannels(site).FirstOrDefault(channel => IsOwn(site, channel, VersionFile)) is { } known
        ? $"Players of the build {site.Package.buildVer} get their updates from the kit channel {known}, but {SwitchFile} is missing from the game. Restore it, or create a new package with another buildVer."
        : null;

    /// <summary>Throws an <see cref="IOException"/> if the site can't be reached at the addresses of the kits.</summary>
    public async Task CheckAddresses()
    {
        foreach (string address in Addresses) await site.CheckAddress(address, ConfigurationFile);
    }

    /// <summary>Throws an <see cref="IOException"/> if the list of a channel to which <see cref="Publish"/> writes is damaged.</summary>
    public void CheckLists()
    {
        foreach (string channel in FindSettingsChannels().Append(downloadKit)) site.Find(AddressOf(channel));
    }

    /// <summary>Publishes the site's current files to the kits' channels, and returns a line for the summary.</summary>
    /// <param name="edition">The number of the edition that was published.</param>
    public string Publish(int edition)
    {
        PublishSettings();
        var files = new ChannelDraft(site, downloadKit);
        AddScripts(files);
        AddBundles(files);
        if (site.Find(site.Addresses.Code) is { } code && code.Version > site.Package.clientVer) AddCode(files, code);
        files.Add(VersionFile, JsonSerializer.SerializeToUtf8Bytes(new { Version = files.Digest, SP_SERVER = new { }, Edition = edition, site.History, site.Package.buildVer, site.Package.flag }));
        return files.Commit() is { } version ? $"Kits: {version}." : "Kits: nothing new.";
    }

    /// <summary>Returns the numbers of all channels for update kits on a site.</summary>
    private static string[] FindChannels(Site site)
    {
        string folder = Path.GetDirectoryName(Path.GetDirectoryName(site.PathOf(UpdateAddresses.Kit(site.Addresses.Root, "0"))))!;
        return Directory.Exists(folder) ? [.. Directory.GetDirectories(folder).Select(static channel => Path.GetFileName(channel)).Where(static name => uint.TryParse(name, out _))] : [];
    }

    /// <summary>Returns the build and the flag of the package that owns a channel; null without an owner.</summary>
    /// <param name="file">The file that names the owner.</param>
    private static (string Build, string Flag)? OwnerOf(Site site, string channel, string file)
    {
        string path = site.PathOf(UpdateAddresses.Kit(site.Addresses.Root, channel, file));
        return File.Exists(path) && Site.ReadSettings(path) is var settings && $"{settings[OwnerBuild]}" is { Length: > 0 } owner ? (owner, $"{settings[OwnerFlag]}") : null;
    }

    private static bool IsOwn(Site site, string channel, string file) => OwnerOf(site, channel, file) == (site.Package.buildVer!, site.Package.flag ?? "");

    /// <summary>Returns the channels for update settings: those on the site, and that of this package, which may be new.</summary>
    private IEnumerable<string> FindSettingsChannels() => FindChannels(site).Select(static number => $"{number}/{Source}").Append(updateKit).Distinct();

    private string AddressOf(string channel) => UpdateAddresses.Kit(site.Addresses.Root, channel);

    /// <summary>
    /// Writes the update settings to the channels of all packages. Those of other packages keep their versions of scripts and resources, and
    /// their owner.
    /// </summary>
    private void PublishSettings()
    {
        // Packages of earlier versions learn from them that there is a new package.
        foreach (string channel in FindSettingsChannels())
        {
            var settings = site.Settings.DeepClone().AsObject();
            (settings[OwnerBuild], settings[OwnerFlag]) = (site.Package.buildVer, site.Package.flag);
            if (channel != updateKit)
            {
                string last = site.PathOf(UpdateAddresses.Kit(site.Addresses.Root, channel, SettingsFile));
                if (!File.Exists(last)) continue;
                var known = Site.ReadSettings(last);
                foreach (string number in (string[])["luaVersion", "resVersion", "smallPkgCount", OwnerBuild, OwnerFlag]) settings[number] = known[number]?.DeepClone();
            }

            var files = new ChannelDraft(site, channel);
            files.Add(SettingsFile, JsonSerializer.SerializeToUtf8Bytes(settings));
            files.Commit();
        }
    }

    private void AddScripts(ChannelDraft files)
    {
        var shelf = new PublishedScripts(site);
        var scripts = site.Find(shelf.List)!.Files;
        foreach (var (name, file) in scripts) files.Add(Scripts + name, site.PathOf(shelf.AddressOf(name)), file);
        files.Add($"{Scripts}lua_files.json", new FileRecords(scripts).ToJson());
    }

    /// <summary>Adds the game's bundles to a channel's draft, with a list for the package and one for each sub-package.</summary>
    private void AddBundles(ChannelDraft files)
    {
        var groups = site.Find(site.Addresses.AllBundles)!.Files.ToLookup(static file => file.Value.Digest.Split('|') is [_, var group] ? int.Parse(group, CultureInfo.InvariantCulture) : 0);
        for (int group = 0; group <= (int)site.Settings["smallPkgCount"]!; group++)
        {
            var list = new FileRecords();
            foreach (var (name, file) in groups[group])
            {
                list[name] = file with { Digest = file.Digest.Split('|')[0] };
                files.Add(Bundles + name, site.PathOf(site.Addresses.Bundle(name)), list[name]);
            }

            files.Add($"{Kind}/res_files_{group}.json", list.ToJson());
            // The kits also expect lists of the bundles that several versions share. There are none.
            if (group > 0) files.Add($"Common/res_files_{group}.json", "[]"u8.ToArray());
        }
    }

    /// <summary>Adds the game's code to a channel's draft as one archive, with the signed list by which the program verifies it.</summary>
    private void AddCode(ChannelDraft files, SignedList code)
    {
        string list = site.PathOf(site.Addresses.Code), folder = Path.GetDirectoryName(list)!;
        var content = new MemoryStream();
        using (var zip = new ZipArchive(content, ZipArchiveMode.Create, leaveOpen: true))
        {
            foreach (string name in (string[])[Path.GetFileName(list), Path.GetFileName(list) + PublishedList.SignatureEnding, .. code.Files.Keys])
            {
                // A fixed time, so that the same code results in the same bytes.
                var entry = zip.CreateEntry(name);
                entry.LastWriteTime = DateTimeOffset.UnixEpoch.AddYears(20);
                using var packed = entry.Open();
                packed.Write(File.ReadAllBytes(Path.Combine(folder, name)));
            }
        }

        files.Add($"{Code}newvelmoraandroid", content.ToArray());
        files.Add($"{Code}newfiles.txt", System.Text.Encoding.UTF8.GetBytes($"{files.DigestOf($"{Code}newvelmoraandroid")}|{code.Version}\n"));
    }

    /// <summary>A draft of the files of one channel and their list. Clients see all changes at once, after the commit.</summary>
    private sealed class ChannelDraft
    {
        private readonly Site site;
        private readonly AtomicFolder swap;
        private readonly SignedList? last;
        private readonly string draft;
        private readonly FileRecords records = [];
        private bool hasNews;

        public ChannelDraft(Site site, string channel)
        {
            string list = UpdateAddresses.Kit(site.Addresses.Root, channel);
            (this.site, swap) = (site, new AtomicFolder(Path.GetDirectoryName(site.PathOf(list))!));
            swap.BeginWithCurrent();
            last = site.Find(list);
            draft = channel + Path.GetExtension(swap.Draft);
        }

        /// <summary>A digest of all files that the draft of the channel has so far.</summary>
        public string Digest => Convert.ToHexStringLower(MD5.HashData(records.ToJson()));

        public string DigestOf(string name) => records[name].Digest;

        public void Add(string name, byte[] content)
        {
            records.Add(name, content);
            Write(name, () => content);
        }

        public void Add(string name, string source, ListedFile file)
        {
            records[name] = file;
            Write(name, () => File.ReadAllBytes(source));
        }

        /// <summary>
        /// Replaces the channel's files by the draft, and returns the version of their new list. Without any change, deletes the draft and
        /// returns null.
        /// </summary>
        public int? Commit()
        {
            if (!hasNews)
            {
                swap.Cancel();
                return null;
            }

            int version = (last?.Version ?? 1) + 1;
            site.WriteSigned(UpdateAddresses.Kit(site.Addresses.Root, draft), records.ToJson(version));
            swap.Commit();
            return version;
        }

        private void Write(string name, Func<byte[]> content)
        {
            if (last?.Files.TryGetValue(name, out var known) == true && known == records[name]) return;
            hasNews = true;
            site.Write(site.PathOf(UpdateAddresses.Kit(site.Addresses.Root, draft, name)), content());
        }
    }
}
