using System.Text.Json;
using KX.Manager;

namespace Startup;

/// <summary>An edition: all code, scripts and resources of one publishing, which have to be installed together.</summary>
/// <remarks>
/// The file edition.json on the server has the digests of the edition's lists, and the version of its code:
/// { "": { "version": 12, "code": 5, "history": "its id" }, "patchlua/lua64_files.json": { "md5": "its digest", "size": 120 } }.
/// A list with another digest is refused.
/// </remarks>
public sealed class Edition
{
    private const string Subject = "edition";

    private readonly SignedList lists;
    private readonly string history;

    private Edition(UpdateAddresses addresses, SignedList lists)
    {
        (Addresses, this.lists) = (addresses, lists);
        using var text = JsonDocument.Parse(lists.Text);
        Code = text.RootElement.GetProperty("").GetProperty("code").GetInt32();
        history = HistoryOf(lists);
    }

    /// <summary>The server's newest edition, which may be installed already. Null when the game is not to be updated.</summary>
    public static Edition? Newest { get; private set; }

    /// <summary>The record of the installed edition, read from the disk each time.</summary>
    public static InstalledEdition Installed => InstalledEdition.Read(Folders.Lasting);

    public UpdateAddresses Addresses { get; }

    public int Version => lists.Version;

    /// <summary>The version of the edition's code.</summary>
    public int Code { get; }

    /// <summary>The number of the edition's sub-packages.</summary>
    public int SubPackages => Enumerable.Range(1, lists.Files.Count).TakeWhile(number => lists.Files.ContainsKey(Addresses.NameOf(Addresses.SubPackage(number)))).Count();

    private static string KeptLists => Path.Combine(Folders.Lasting, UpdateAddresses.UsualKind, "lists");

    /// <summary>
    /// Sets <see cref="Newest"/> to the server's edition, or to null if that can't be installed. Returns whether the server has one. Throws an
    /// <see cref="IOException"/> when the download fails.
    /// </summary>
    /// <param name="timeout">Seconds without progress after which the request fails.</param>
    public static async Task<bool> FetchNewest(UpdateAddresses addresses, double timeout)
    {
        var found = await Fetch(addresses, timeout);
        int installed = Installed.Version;
        // Prevents a downgrade: an old edition could bring back faults that were fixed.
        if (found is not null && !IsForThisPackage(found.history)) Log.Warning("The updates on the server are for other packages than this one: the update site was reset. The game is not updated.");
        else if (found is null || found.Version < installed) Log.Warning($"The update server has no edition, or an older one than the installed edition {installed}.");
        else if (!IsExcluded(found.Version))
        {
            Newest = found;
            return true;
        }

        Newest = null;
        return found is not null;
    }

    /// <summary>Returns the id of the history that an edition belongs to. Empty for old lists without one.</summary>
    /// <remarks>
    /// A history is the sequence of a build's editions since the update site was created or reset. Updates only contain what has changed since
    /// its first edition, so they don't fit older packages.
    /// </remarks>
    public static string HistoryOf(SignedList edition)
    {
        using var text = JsonDocument.Parse(edition.Text);
        return text.RootElement.GetProperty("").TryGetProperty("history", out var id) ? $"{id}" : "";
    }

    /// <summary>Whether the editions of a history (see <see cref="HistoryOf"/>) fit this package. A package without a history accepts all.</summary>
    public static bool IsForThisPackage(string history) => PkgVersion.ReadPackaged().history is { Length: > 0 } own ? own == history : true;

    /// <summary>Whether an edition is excluded because it failed here or needs another program. Logs a warning if so.</summary>
    public static bool IsExcluded(int version)
    {
        bool isLeftOut = CrashLoopGuard.IsDisabled(Subject, KeyOf(version));
        if (isLeftOut) Log.Warning($"Edition {version} of the game is excluded, because it does not run here. The installed one stays until there is a newer one.");
        return isLeftOut;
    }

    /// <summary>Clears <see cref="Newest"/>, so that the installed edition stays.</summary>
    public static void StayWithInstalled() => Newest = null;

    /// <summary>
    /// Whether the server's edition is newer than the installed one, or doesn't fit this package. False when the server has none.
    /// </summary>
    public static async Task<bool> IsOutdated(UpdateAddresses addresses, double timeout) =>
        await Fetch(addresses, timeout) is { } found && (found.Version > Installed.Version || !IsForThisPackage(found.history));

    /// <summary>
    /// Returns one of this edition's lists, or null when the edition has none at that address. Throws an <see cref="IOException"/> when the
    /// download fails, or when the server has another edition by now.
    /// </summary>
    /// <param name="timeout">Seconds without progress after which the request fails.</param>
    public async Task<SignedList?> Fetch(string address, double timeout)
    {
        string name = Addresses.NameOf(address);
        if (!lists.Files.TryGetValue(name, out var wanted)) return null;
        if (FindKept(address) is { } kept) return kept;
        var list = await SignedList.Fetch($"{address}?v={Version}", timeout);
        if (list is null || !Digest.Matches(list.Text, wanted.Digest)) throw new IOException($"{name} on the server does not belong to edition {Version}.");
        list.Save(Path.Combine(KeptLists, name));
        return list;
    }

    /// <summary>Returns this edition's list from an address if it is stored on the disk, else null.</summary>
    public SignedList? FindKept(string address) =>
        lists.Files.TryGetValue(Addresses.NameOf(address), out var wanted) && FindLast(Addresses, address) is { } kept && Digest.Matches(kept.Text, wanted.Digest) ? kept : null;

    /// <summary>
    /// Returns the last list that was fetched from an address, whatever its edition. Null when there is none, or when it is damaged.
    /// </summary>
    public static SignedList? FindLast(UpdateAddresses addresses, string address)
    {
        string file = Path.Combine(KeptLists, addresses.NameOf(address));
        try
        {
            return File.Exists(file) ? SignedList.Read(file) : null;
        }
        catch (IOException exception)
        {
            Log.Warning($"{file} can't be read, so it is downloaded again: {exception.Message}");
            return null;
        }
    }

    /// <summary>Records this edition as the installed one, in part or as a whole.</summary>
    public void RecordInstalled(bool isWhole) => RecordInstalled(Version, Code, isWhole);

    /// <summary>
    /// Records an edition as the installed one, in part or as a whole. For the publisher's kits, which have no <see cref="Edition"/> object.
    /// </summary>
    public static void RecordInstalled(int version, int code, bool isWhole)
    {
        var last = Installed;
        bool isSame = last.Version == version;
        int repairs = isSame ? last.Repairs + (last.IsWhole && !isWhole ? 1 : 0) : 0;
        new InstalledEdition(PkgVersion.ReadPackaged().buildVer ?? "", version, code, isWhole, isSame && last.IsProven, repairs).Save();
    }

    /// <summary>Records that files of the installed edition are missing, so that they are downloaded again.</summary>
    public static void RecordLoss()
    {
        if (Installed is { Version: > 0 } edition) RecordInstalled(edition.Version, edition.Code, isWhole: false);
    }

    /// <summary>Excludes this edition from installation, because it can't run here.</summary>
    public void Exclude()
    {
        CrashLoopGuard.Disable(Subject, KeyOf(Version));
        Newest = null;
    }

    // ---- The trial until the title screen --------------------------------------------------------------------

    /// <summary>
    /// Puts the installed edition on trial, unless it has reached the title screen before. Two crashes before that screen count as a failure.
    /// </summary>
    public static void BeginTrial()
    {
        if (Installed is { IsProven: false } edition) CrashLoopGuard.Begin(Subject, KeyOf(edition.Version));
    }

    /// <summary>
    /// Marks the installed edition as failed, so that the next start rolls back. False if that can't be saved, or if the edition has reached the
    /// title screen before: then it is damaged, not faulty.
    /// </summary>
    public static bool MarkFailed() => Installed is { IsProven: false } edition && CrashLoopGuard.Disable(Subject, KeyOf(edition.Version));

    /// <summary>Whether the installed edition has failed before it reached the title screen.</summary>
    internal static bool HasFailed => Installed is { IsProven: false } edition && CrashLoopGuard.IsDisabled(Subject, KeyOf(edition.Version));

    /// <summary>Returns the name of an edition in the crash record. It includes the build, since each build numbers its own editions.</summary>
    private static string KeyOf(int version) => $"{PkgVersion.ReadPackaged().buildVer} {version}";

    private static async Task<Edition?> Fetch(UpdateAddresses addresses, double timeout) =>
        await SignedList.Fetch($"{addresses.Edition}?v={Environment.TickCount64}", timeout) is { } list ? new Edition(addresses, list) : null;
}

/// <summary>The record of the installed edition.</summary>
/// <param name="Build">The build of the package that it is for.</param>
/// <param name="Version">Its version. 0 when nothing but the package is installed.</param>
/// <param name="Code">The version of its code.</param>
/// <param name="IsWhole">Whether all of it is installed. Otherwise files may be missing, or be those of another edition.</param>
/// <param name="IsProven">Whether it has reached the title screen.</param>
/// <param name="Repairs">
/// How often files of it were lost or damaged, and had to be downloaded again. The backup is then replaced too, since it may have the damaged
/// files.
/// </param>
public sealed record InstalledEdition(string Build, int Version, int Code, bool IsWhole, bool IsProven, int Repairs)
{
    private static readonly InstalledEdition ofPackage = new("", 0, 0, IsWhole: true, IsProven: true, Repairs: 0);

    /// <summary>
    /// Reads the record of the installed edition from a data folder. Without a record, only the package is installed; a damaged one counts as
    /// an incomplete installation.
    /// </summary>
    internal static InstalledEdition Read(string folder)
    {
        if (!File.Exists(FileIn(folder))) return ofPackage;
        try
        {
            // Read at every start, and without a serializer: its initialization would take longer than all the rest.
            using var text = JsonDocument.Parse(File.ReadAllBytes(FileIn(folder)));
            var note = text.RootElement;
            return new InstalledEdition(
                note.GetProperty(nameof(Build)).GetString()!, note.GetProperty(nameof(Version)).GetInt32(), note.GetProperty(nameof(Code)).GetInt32(),
                note.GetProperty(nameof(IsWhole)).GetBoolean(), note.GetProperty(nameof(IsProven)).GetBoolean(),
                note.TryGetProperty(nameof(Repairs), out var repairs) ? repairs.GetInt32() : 0);
        }
        catch (Exception exception) when (exception is JsonException or KeyNotFoundException or InvalidOperationException)
        {
            Log.Error($"{FileIn(folder)} is damaged: {exception.Message}");
            return ofPackage with { IsWhole = false };
        }
    }

    internal void Save()
    {
        if (this != Read(Folders.Lasting)) SafeFile.Write(FileIn(Folders.Lasting), JsonSerializer.SerializeToUtf8Bytes(this));
    }

    private static string FileIn(string folder) => Path.Combine(folder, UpdateAddresses.UsualKind, "edition.json");
}
