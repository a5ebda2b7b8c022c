using System.Text.Json;
using KX.Manager;

namespace Startup;

/// <summary>What belongs together: the code, scripts and resources of one publishing.</summary>
/// <remarks>
/// Its list lies beside them on the server. It names the other lists by their digests, and the code by its version:
/// { "": { "version": 12, "code": 5, "history": "its id" }, "patchlua/lua64_files.json": { "md5": "its digest", "size": 120 } }. No updater
/// takes a list that it doesn't name.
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

    /// <summary>The one that the game is to have. Null when it stays as it is.</summary>
    public static Edition? Newest { get; private set; }

    /// <summary>The one that is on this machine.</summary>
    public static InstalledEdition Installed => InstalledEdition.Read(Folders.Lasting);

    public UpdateAddresses Addresses { get; }

    public int Version => lists.Version;

    /// <summary>The version of its code.</summary>
    public int Code { get; }

    /// <summary>How many sub-packages it has.</summary>
    public int SubPackages => Enumerable.Range(1, lists.Files.Count).TakeWhile(number => lists.Files.ContainsKey(Addresses.NameOf(Addresses.SubPackage(number)))).Count();

    private static string KeptLists => Path.Combine(Folders.Lasting, UpdateAddresses.UsualKind, "lists");

    /// <summary>Asks the server for the newest one. False when it has none at all. Throws an <see cref="IOException"/> when it doesn't answer.</summary>
    /// <param name="patience">Seconds in which something has to come.</param>
    public static async Task<bool> FetchNewest(UpdateAddresses addresses, double patience)
    {
        var found = await Fetch(addresses, patience);
        int installed = Installed.Version;
        // Somebody may have kept an old one, to bring back faults that were mended.
        if (found is not null && !IsForThisPackage(found.history)) Log.Warning("The updates on the server are for other packages than this one: the site was begun again. The game stays as it is.");
        else if (found is null || found.Version < installed) Log.Warning($"The update server has no edition that is newer than {installed}.");
        else if (!IsExcluded(found.Version))
        {
            Newest = found;
            return true;
        }

        Newest = null;
        return found is not null;
    }

    /// <summary>Returns the id of the sequence of editions that a signed list of an edition belongs to; "" for lists from before there were such ids.</summary>
    /// <remarks>All updates are made against the first edition. A site that was emptied begins another history, whose editions fit only to the packages made with it.</remarks>
    public static string HistoryOf(SignedList edition)
    {
        using var text = JsonDocument.Parse(edition.Text);
        return text.RootElement.GetProperty("").TryGetProperty("history", out var id) ? $"{id}" : "";
    }

    /// <summary>Whether this package can take updates of a history. A package that knows none takes all.</summary>
    public static bool IsForThisPackage(string history) => PkgVersion.ReadPackaged().history is { Length: > 0 } own ? own == history : true;

    /// <summary>Whether the game can't have an edition.</summary>
    public static bool IsExcluded(int version)
    {
        bool isLeftOut = CrashLoopGuard.IsLeftOut(Subject, KeyOf(version));
        if (isLeftOut) Log.Warning($"Edition {version} of the game does not run here. The last one stays until there is a newer one.");
        return isLeftOut;
    }

    /// <summary>There is nothing to be had.</summary>
    public static void StayWithInstalled() => Newest = null;

    /// <summary>Whether something else than what is installed was published since.</summary>
    public static async Task<bool> IsOutdated(UpdateAddresses addresses, double patience) =>
        await Fetch(addresses, patience) is { } found && (found.Version > Installed.Version || !IsForThisPackage(found.history));

    /// <summary>Gives one of its lists, or null when it has none at that address. What the server has there now may belong to another edition: that is an <see cref="IOException"/>.</summary>
    public async Task<SignedList?> Fetch(string address, double patience)
    {
        string name = Addresses.NameOf(address);
        if (!lists.Files.TryGetValue(name, out var wanted)) return null;
        if (FindKept(address) is { } kept) return kept;
        var list = await SignedList.Fetch($"{address}?v={Version}", patience);
        if (list is null || !Digest.Matches(list.Text, wanted.Digest)) throw new IOException($"{name} is not the one of edition {Version}.");
        list.Save(Path.Combine(KeptLists, name));
        return list;
    }

    /// <summary>Gives one of its lists if it was fetched already.</summary>
    public SignedList? FindKept(string address) =>
        lists.Files.TryGetValue(Addresses.NameOf(address), out var wanted) && FindLast(Addresses, address) is { } kept && Digest.Matches(kept.Text, wanted.Digest) ? kept : null;

    /// <summary>Gives a list as it was last fetched, of whatever edition.</summary>
    public static SignedList? FindLast(UpdateAddresses addresses, string address)
    {
        string file = Path.Combine(KeptLists, addresses.NameOf(address));
        try
        {
            return File.Exists(file) ? SignedList.Read(file) : null;
        }
        catch (IOException exception)
        {
            Log.Warning($"{file} is fetched again: {exception.Message}");
            return null;
        }
    }

    /// <summary>Remembers that this one is on its way into the game, or that all of it is there.</summary>
    public void Note(bool isWhole) => Note(Version, Code, isWhole);

    /// <summary>The same for one that somebody else has brought.</summary>
    public static void Note(int version, int code, bool isWhole)
    {
        var last = Installed;
        bool isSame = last.Version == version;
        int repairs = isSame ? last.Repairs + (last.IsWhole && !isWhole ? 1 : 0) : 0;
        new InstalledEdition(PkgVersion.ReadPackaged().buildVer ?? "", version, code, isWhole, isSame && last.IsProven, repairs).Save();
    }

    /// <summary>Something of the installed one is missing from now on, and has to come again.</summary>
    public static void NoteLoss()
    {
        if (Installed is { Version: > 0 } edition) Note(edition.Version, edition.Code, isWhole: false);
    }

    /// <summary>The game can't have this one.</summary>
    public void Exclude()
    {
        CrashLoopGuard.LeaveOut(Subject, KeyOf(Version));
        Newest = null;
    }

    // ---- The way to the title --------------------------------------------------------------------------------

    /// <summary>What is installed is about to run. If it has never been at the title, it has to come there, or counts as failed.</summary>
    public static void Try()
    {
        if (Installed is { IsProven: false } edition) CrashLoopGuard.Begin(Subject, KeyOf(edition.Version));
    }

    /// <summary>What is installed can't go on, and the next start goes back. False when it was at the title before, and is damaged rather than at fault, or when the disk takes no note of it.</summary>
    public static bool Fail() => Installed is { IsProven: false } edition && CrashLoopGuard.LeaveOut(Subject, KeyOf(edition.Version));

    /// <summary>Whether what is installed has failed on its way to the title.</summary>
    internal static bool HasFailed => Installed is { IsProven: false } edition && CrashLoopGuard.IsLeftOut(Subject, KeyOf(edition.Version));

    /// <summary>Each package counts its own editions.</summary>
    private static string KeyOf(int version) => $"{PkgVersion.ReadPackaged().buildVer} {version}";

    private static async Task<Edition?> Fetch(UpdateAddresses addresses, double patience) =>
        await SignedList.Fetch($"{addresses.Edition}?v={Environment.TickCount64}", patience) is { } list ? new Edition(addresses, list) : null;
}

/// <summary>Which edition is on this machine.</summary>
/// <param name="Build">The package that it is for.</param>
/// <param name="Version">0: it has only what the package brought.</param>
/// <param name="Code">The version of its code.</param>
/// <param name="IsWhole">All of it is there. Otherwise there are parts of two.</param>
/// <param name="IsProven">It was at the title.</param>
/// <param name="Repairs">How often lost or damaged files of it had to be downloaded again. A backup with a lower number may hold the damaged ones.</param>
public sealed record InstalledEdition(string Build, int Version, int Code, bool IsWhole, bool IsProven, int Repairs)
{
    private static readonly InstalledEdition ofPackage = new("", 0, 0, IsWhole: true, IsProven: true, Repairs: 0);

    /// <summary>Reads the note in a folder of lasting data.</summary>
    internal static InstalledEdition Read(string folder)
    {
        if (!File.Exists(FileIn(folder))) return ofPackage;
        try
        {
            // Every start reads it, and a serializer would take longer to get ready than all the rest.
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
