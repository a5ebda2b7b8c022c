using System.Text.Json;
using KX.Manager;

namespace Startup;

/// <summary>Keeps what was last at the title: code, scripts and resources of one edition. When a new one fails, the game goes back to it as a whole.</summary>
/// <remarks>Where nothing was kept, the package is the last good one.</remarks>
public static class LastWorkingVersion
{
    private const string VersionKey = "store_apkVersion", BuildKey = "store_buildVer", PackageKey = "store_packageId", Code = "client", Bundles = "bundles", Counters = "counters.json";

    /// <summary>All folders that updates write into.</summary>
    private static readonly string[] parts = [Code, UpdateAddresses.UsualKind, "BETA", Bundles, $"ex/{Bundles}"];

    /// <summary>Where the publisher's kits remember how new their files are, so that nobody can bring old faults back.</summary>
    private const string KitRecords = "torrin_temp", KitVersionKey = "SourceVersion";

    /// <summary>The player's settings that tell which sub-packages are there.</summary>
    private static readonly string[] counters = ["TargetPackcgeMaxIndex", "hasDownloadBundleIndex"];

    private static string Kept => In("good");

    /// <summary>Lies there while the game goes back. It holds the parts that are not in their places yet.</summary>
    private static string Returning => In("good.back");

    // ---- At the title ----------------------------------------------------------------------------------------

    /// <summary>What runs has come to the title, and is kept.</summary>
    /// <param name="hasMore">More of the same edition has come since.</param>
    public static void Keep(bool hasMore = false)
    {
        if (Edition.Installed is not { IsWhole: true } installed || (installed.Version == 0 && !hasMore)) return;
        installed = installed with { IsProven = true };
        try
        {
            installed.Save();
            if (hasMore || installed != InstalledEdition.Read(Kept)) Keep(parts);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // Nobody plays the worse for it now.
            Log.Warning($"What runs can't be kept for later: {exception.Message}");
        }
    }

    /// <summary>Links what only ever changes as a whole file, and copies the rest: people edit scripts, and the game adds to its records.</summary>
    private static void Keep(string[] wanted)
    {
        var folder = new AtomicFolder(Kept);
        folder.Begin();
        foreach (string part in parts) Directory.CreateDirectory(Path.Combine(folder.Draft, part));
        foreach (string part in wanted.Where(static part => Directory.Exists(In(part))))
        {
            foreach (string file in Directory.EnumerateFiles(In(part), "*", SearchOption.AllDirectories))
            {
                string name = Path.GetRelativePath(Folders.Lasting, file), target = Path.Combine(folder.Draft, name);
                if (part == Code || name.Contains($"{Bundles}/"))
                {
                    AtomicFolder.Share(file, target);
                    continue;
                }

                Directory.CreateDirectory(Path.GetDirectoryName(target)!);
                File.Copy(file, target);
            }
        }

        var counted = wanted.Length == 0 ? [] : counters.ToDictionary(static counter => counter, static counter => StoredSettings.GetInt(counter));
        File.WriteAllBytes(Path.Combine(folder.Draft, Counters), JsonSerializer.SerializeToUtf8Bytes(counted));
        folder.Commit();
    }

    // ---- Before anything is loaded ---------------------------------------------------------------------------

    /// <summary>Lets go of what another package had, and of an edition that has failed. Throws a <see cref="PlatformException"/> when the disk doesn't let it.</summary>
    public static void Prepare(PkgVersion package) => OnDisk(() =>
    {
        ForgetOldPackage(package);
        FinishReturn();
        if (Edition.HasFailed) Rollback();
    });

    /// <summary>The game becomes as a whole what it last was at its title. Throws a <see cref="PlatformException"/> when the disk doesn't let it: it may be half way there.</summary>
    public static void Rollback() => OnDisk(static () =>
    {
        RollbackAtNextStart();
        FinishReturn();
    });

    /// <summary>The same for a game that runs already.</summary>
    public static void RollbackAtNextStart()
    {
        if (Directory.Exists(Returning)) return;
        new AtomicFolder(Kept).Finish();
        if (!Directory.Exists(Kept)) Keep([]);
        // This one step decides.
        Directory.Move(Kept, Returning);
    }

    /// <summary>Another package brings its own code, scripts and resources. With another version of it, all stored settings go as well.</summary>
    private static void ForgetOldPackage(PkgVersion package)
    {
        string build = package.buildVer ?? "";
        bool isOtherVersion = StoredSettings.GetText(VersionKey) != package.version;
        if (!isOtherVersion && StoredSettings.GetText(BuildKey) == build && StoredSettings.GetText(PackageKey) == package.packageId) return;
        if (Array.Exists(parts, static part => Directory.Exists(In(part))))
        {
            Log.Info("Another package was installed. What belonged to the last one goes.");
            // An exchange that was cut off would bring it back.
            new AtomicFolder(Kept).Finish();
            Folders.Delete(Kept);
            Folders.Delete(Returning);
            Rollback();
        }

        CrashLoopGuard.DeleteRecord();
        // Its kits have channels of their own, which count from the beginning.
        Folders.Delete(In(KitRecords));
        StoredSettings.Delete(KitVersionKey);
        if (isOtherVersion) StoredSettings.DeleteAll();
        StoredSettings.Set(VersionKey, package.version);
        StoredSettings.Set(BuildKey, build);
        StoredSettings.Set(PackageKey, package.packageId);
        // If this start were cut off before they are written, the next one would let go of what has come by then.
        StoredSettings.Flush();
    }

    /// <summary>Whenever this is cut off, the next start goes on with it.</summary>
    private static void FinishReturn()
    {
        if (!Directory.Exists(Returning)) return;
        Log.Info("The game goes back to what was last at its title.");
        string counted = Path.Combine(Returning, Counters);
        if (File.Exists(counted))
            foreach (string counter in counters) StoredSettings.Set(counter, JsonSerializer.Deserialize<Dictionary<string, int>>(File.ReadAllBytes(counted))!.GetValueOrDefault(counter));

        foreach (string part in parts)
        {
            string kept = Path.Combine(Returning, part), target = In(part);
            if (!Directory.Exists(kept)) continue;
            new AtomicFolder(target).Finish();
            Folders.Delete(target);
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            Directory.Move(kept, target);
        }

        // What was on its way belongs to what has failed.
        Folders.Delete(In("patch"));
        Folders.Delete(Returning);
    }

    private static void OnDisk(Action work)
    {
        try
        {
            work();
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            throw new PlatformException(FileProblem.Explain(exception, Folders.Lasting));
        }
    }

    private static string In(string name) => Path.Combine(Folders.Lasting, name);
}
