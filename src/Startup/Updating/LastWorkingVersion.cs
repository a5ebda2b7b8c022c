using System.Text.Json;
using KX.Manager;

namespace Startup;

/// <summary>
/// A backup of the last version that reached the title screen: code, scripts and resources of one edition. When a newer edition fails, the
/// game rolls back to it as a whole.
/// </summary>
/// <remarks>Without a backup, it rolls back to the package.</remarks>
public static class LastWorkingVersion
{
    private const string VersionKey = "store_apkVersion", BuildKey = "store_buildVer", PackageKey = "store_packageId", Code = "client", Bundles = "bundles", Counters = "counters.json";

    /// <summary>The folders with installed updates.</summary>
    private static readonly string[] parts = [Code, UpdateAddresses.UsualKind, "BETA", Bundles, $"ex/{Bundles}"];

    /// <summary>The folder and the setting in which the publisher's kits record the version of their files, to prevent a downgrade.</summary>
    private const string KitRecords = "torrin_temp", KitVersionKey = "SourceVersion";

    /// <summary>The keys of the settings that count installed sub-packages.</summary>
    private static readonly string[] counters = ["TargetPackcgeMaxIndex", "hasDownloadBundleIndex"];

    private static string BackupFolder => In("good");

    /// <summary>The backup's folder during a rollback, with the parts that are not restored yet.</summary>
    private static string RollbackFolder => In("good.back");

    // ---- The backup ------------------------------------------------------------------------------------------

    /// <summary>
    /// Backs up the installed edition, and records that it has reached the title screen. Ignored for an edition that is only partly
    /// installed.
    /// </summary>
    /// <param name="hasMore">Whether more files of the same edition were installed since the last backup.</param>
    public static void BackUp(bool hasMore = false)
    {
        if (Edition.Installed is not { IsWhole: true } installed || (installed.Version == 0 && !hasMore)) return;
        installed = installed with { IsProven = true };
        try
        {
            installed.Save();
            if (hasMore || installed != InstalledEdition.Read(BackupFolder)) BackUp(parts);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // The game can go on without a backup.
            Log.Warning($"The backup of the working version has failed: {exception.Message}");
        }
    }

    /// <summary>Replaces the backup. Code and bundles are hard links; other files are copies, since the originals may be modified in place.</summary>
    /// <param name="wanted">The folders to back up, from <see cref="parts"/>. Empty to roll back to the package alone.</param>
    private static void BackUp(string[] wanted)
    {
        var folder = new AtomicFolder(BackupFolder);
        folder.Begin();
        foreach (string part in parts) Directory.CreateDirectory(Path.Combine(folder.Draft, part));
        foreach (string part in wanted.Where(static part => Directory.Exists(In(part))))
        {
            foreach (string file in Directory.EnumerateFiles(In(part), "*", SearchOption.AllDirectories))
            {
                string name = Path.GetRelativePath(Folders.Lasting, file), target = Path.Combine(folder.Draft, name);
                if (part == Code || name.Contains($"{Bundles}/"))
                {
                    AtomicFolder.LinkOrCopy(file, target);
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

    // ---- The rollback ----------------------------------------------------------------------------------------

    /// <summary>
    /// Deletes the downloads for another package, completes an interrupted rollback, and rolls back an edition that has failed. Throws a
    /// <see cref="PlatformException"/> when the disk fails.
    /// </summary>
    public static void Prepare(PkgVersion package) => OnDisk(() =>
    {
        DeleteOldPackage(package);
        FinishRollback();
        if (Edition.HasFailed) Rollback();
    });

    /// <summary>
    /// Restores the last working version. Throws a <see cref="PlatformException"/> when the disk fails: the rollback may be incomplete
    /// then.
    /// </summary>
    public static void Rollback() => OnDisk(static () =>
    {
        RollbackAtNextStart();
        FinishRollback();
    });

    /// <summary>Prepares a rollback for the next start. Can be called while the game is running.</summary>
    public static void RollbackAtNextStart()
    {
        if (Directory.Exists(RollbackFolder)) return;
        new AtomicFolder(BackupFolder).Finish();
        if (!Directory.Exists(BackupFolder)) BackUp([]);
        // This rename starts the rollback.
        Directory.Move(BackupFolder, RollbackFolder);
    }

    /// <summary>
    /// Deletes code, scripts and resources that were downloaded for another package than the installed one. If the versions differ, also
    /// deletes all stored settings.
    /// </summary>
    private static void DeleteOldPackage(PkgVersion package)
    {
        string build = package.buildVer ?? "";
        bool isOtherVersion = StoredSettings.GetText(VersionKey) != package.version;
        if (!isOtherVersion && StoredSettings.GetText(BuildKey) == build && StoredSettings.GetText(PackageKey) == package.packageId) return;
        if (Array.Exists(parts, static part => Directory.Exists(In(part))))
        {
            Log.Info("Another package was installed. The downloads for the old one are deleted.");
            // An interrupted commit of the backup would restore it.
            new AtomicFolder(BackupFolder).Finish();
            Folders.Delete(BackupFolder);
            Folders.Delete(RollbackFolder);
            Rollback();
        }

        CrashLoopGuard.DeleteRecord();
        // The kits of the new package have their own channels, whose versions begin at the start again.
        Folders.Delete(In(KitRecords));
        StoredSettings.Delete(KitVersionKey);
        if (isOtherVersion) StoredSettings.DeleteAll();
        StoredSettings.Set(VersionKey, package.version);
        StoredSettings.Set(BuildKey, build);
        StoredSettings.Set(PackageKey, package.packageId);
        // Written at once: if this start were interrupted before, the next one would delete newer downloads.
        StoredSettings.Flush();
    }

    /// <summary>Restores the parts of a pending rollback. If this is interrupted, the next start continues it.</summary>
    private static void FinishRollback()
    {
        if (!Directory.Exists(RollbackFolder)) return;
        Log.Info("The game rolls back to the last working version.");
        string counted = Path.Combine(RollbackFolder, Counters);
        if (File.Exists(counted))
            foreach (string counter in counters) StoredSettings.Set(counter, JsonSerializer.Deserialize<Dictionary<string, int>>(File.ReadAllBytes(counted))!.GetValueOrDefault(counter));

        foreach (string part in parts)
        {
            string kept = Path.Combine(RollbackFolder, part), target = In(part);
            if (!Directory.Exists(kept)) continue;
            new AtomicFolder(target).Finish();
            Folders.Delete(target);
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            Directory.Move(kept, target);
        }

        // Unfinished downloads belong to the failed edition.
        Folders.Delete(In("patch"));
        Folders.Delete(RollbackFolder);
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
