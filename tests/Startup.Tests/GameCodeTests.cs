/*
 * Checks which game code a start uses, the downloaded or the packaged one, and what becomes of
 * downloads, settings and crash records when the package changes or an update fails. The tested
 * code finds its files through the static Folders, so the constructor points both paths at one
 * temporary folder and Dispose restores them. Install puts a signed download there, and SetPackage
 * describes the installed package. Calls of Forget between starts let one test play several runs
 * of the program.
 */
using System.Security.Cryptography;
using KX.Manager;

namespace Startup.Tests;

public sealed class GameCodeTests : IDisposable
{
    /// <summary>
    /// Field initializers run before the body of the constructor, so these two keep the paths from
    /// before the change.
    /// </summary>
    private readonly string lastingBefore = Folders.Lasting;
    private readonly string packagedBefore = Folders.Packaged;
    private readonly string folder = Directory.CreateTempSubdirectory("game-code-tests-").FullName;
    private readonly ECDsa key = ECDsa.Create(ECCurve.NamedCurves.nistP256);

    public GameCodeTests()
    {
        Folders.Lasting = Folders.Packaged = folder;
        StoredSettings.DeleteAll();
        Write("publisher.pem", key.ExportSubjectPublicKeyInfoPem());
        SetPackage("1", "4.0.0");
        // Makes this package the known one, to which later ones are compared. It needs
        // version.json, so SetPackage comes first.
        LastWorkingVersion.Prepare(PkgVersion.ReadPackaged());
    }

    public void Dispose()
    {
        (Folders.Lasting, Folders.Packaged) = (lastingBefore, packagedBefore);
        key.Dispose();
        TemporaryFolder.Delete(folder);
    }

    [Fact]
    public void Downloaded_code_is_used_only_if_it_is_unchanged_and_signed_by_the_publisher()
    {
        string packaged = GameCode.FindNewest();
        Assert.NotEqual(GameCode.Downloaded, packaged);

        Install(version: 4);
        // Tuples are evaluated from left to right, so Running is read after FindNewest has chosen.
        // The 3 expected below is the clientVer of the package.
        Assert.Equal((GameCode.Downloaded, 4), (GameCode.FindNewest(), GameCode.Running));
        // This file is not in the signed list, which is enough to reject the whole download.
        Write("client/Other.dll", "slipped in");
        Assert.Equal((packaged, 3), (GameCode.FindNewest(), GameCode.Running));
        Install(version: 4);
        Write("client/Client.dll", "changed");
        Assert.Equal(packaged, GameCode.FindNewest());
        using var stranger = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        // The files match their list and the signature matches the list; only the key differs from
        // the one in publisher.pem.
        Install(version: 5, stranger);
        Assert.Equal(packaged, GameCode.FindNewest());
    }

    [Fact]
    public void Installing_a_package_deletes_old_downloads_and_if_its_version_is_new_also_the_settings()
    {
        StoredSettings.Set("volume", 3);
        Install(version: 4);
        Write("STAB/lua/main.lua", "old");
        Write("bundles/lamp", "old");
        LastWorkingVersion.BackUp();
        Edition.RecordInstalled(5, 5, isWhole: false);
        Assert.True(Edition.MarkFailed() && Edition.IsExcluded(5));
        SetPackage("2", "4.0.0");
        // The exclusion ends with the package it was made under, even before Prepare runs.
        Assert.False(Edition.IsExcluded(5));
        LastWorkingVersion.Prepare(PkgVersion.ReadPackaged());
        // The build changed from 1 to 2 but the version is still 4.0.0, so the downloads go and
        // the settings stay.
        Assert.Equal((false, false, false, 3), (Has("client/Client.dll"), Has("STAB/lua/main.lua"), Has("bundles/lamp"), StoredSettings.GetInt("volume")));

        // A rollback restores no files of the old package.
        LastWorkingVersion.Rollback();
        Assert.False(Has("client/Client.dll"));

        // Another game, or another test build, may have the same version numbers.
        Write("STAB/lua/main.lua", "old");
        Assert.True(CrashLoopGuard.Disable("patch", "a"));
        SetPackage("2", "4.0.0", id: "other");
        LastWorkingVersion.Prepare(PkgVersion.ReadPackaged());
        Assert.Equal((false, false, 3), (Has("STAB/lua/main.lua"), CrashLoopGuard.IsDisabled("patch", "a"), StoredSettings.GetInt("volume")));
        SetPackage("2", "4.0.1");
        LastWorkingVersion.Prepare(PkgVersion.ReadPackaged());
        Assert.Equal(0, StoredSettings.GetInt("volume"));
    }

    [Fact]
    public void After_a_repair_a_new_backup_replaces_the_damaged_files_of_the_last_one()
    {
        Install(version: 4);
        Write("bundles/lamp", "damaged");
        LastWorkingVersion.BackUp();
        Edition.RecordLoss();
        File.Delete(Path.Combine(folder, "bundles/lamp"));
        Write("bundles/lamp", "whole");
        Edition.RecordInstalled(4, 4, isWhole: true);
        // The version is still 4, so its number can't show that the last backup is outdated. The
        // recorded loss and repair must lead to a new copy.
        LastWorkingVersion.BackUp();
        LastWorkingVersion.Rollback();
        Assert.Equal("whole", File.ReadAllText(Path.Combine(folder, "bundles/lamp")));
    }

    [Fact]
    public void An_update_that_crashes_at_two_consecutive_starts_is_disabled_until_there_is_a_newer_one()
    {
        for (int start = 0; start < 2; start++)
        {
            Assert.True(CrashLoopGuard.TryBegin("patch", "a"));
            // Further calls in the same run don't count, nor does a pause for a download.
            Assert.True(CrashLoopGuard.TryBegin("patch", "a"));
            CrashLoopGuard.IsPaused = true;
            CrashLoopGuard.IsPaused = false;
            // Ends the run without a Pass, so the start counts as a crash.
            CrashLoopGuard.Forget();
        }

        Assert.False(CrashLoopGuard.TryBegin("patch", "a"));
        for (int start = 0; start < 4; start++)
        {
            Assert.True(CrashLoopGuard.TryBegin("patch", "b"));
            // Starts 0 and 2 pass, so the failed starts 1 and 3 are not consecutive and the update
            // stays enabled.
            if (start % 2 == 0) CrashLoopGuard.Pass();
            CrashLoopGuard.Forget();
        }

        // In the format of earlier versions of the program.
        Write("trial.json", """{ "patch": { "Version": "c", "Deaths": 2 } }""");
        Assert.False(CrashLoopGuard.TryBegin("patch", "c"));
    }

    /// <summary>The disk may be full, for example.</summary>
    [Fact]
    public void An_update_can_start_when_the_crash_record_cannot_be_written()
    {
        // A folder with the name of the record file makes writing that file fail.
        Directory.CreateDirectory(Path.Combine(folder, "trial.json"));
        Assert.True(CrashLoopGuard.TryBegin("patch", "b"));
        CrashLoopGuard.Forget();
    }

    private bool Has(string name) => File.Exists(Path.Combine(folder, name));

    private void Write(string name, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(folder, name))!);
        File.WriteAllText(Path.Combine(folder, name), text);
    }

    private void SetPackage(string build, string version, string id = "") =>
        Write("version.json", $$"""{ "clientVer": 3, "buildVer": "{{build}}", "version": "{{version}}", "packageId": "{{id}}" }""");

    private void Install(int version, ECDsa? signer = null)
    {
        Edition.RecordInstalled(version, version, isWhole: true);
        var swap = new AtomicFolder(GameCode.Downloaded);
        swap.Begin();
        File.WriteAllText(Path.Combine(swap.Draft, "Client.dll"), "abc");
        // The digest under "md5" is a SHA-256 one, of the three bytes "abc" written above. The
        // entry with the empty name carries the version.
        byte[] list = System.Text.Encoding.UTF8.GetBytes($$"""{ "": { "version": {{version}} }, "Client.dll": { "md5": "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad", "size": 3 } }""");
        File.WriteAllBytes(Path.Combine(swap.Draft, "files.json"), list);
        // The signature covers the exact bytes of the list, so the same array is written and
        // signed.
        File.WriteAllBytes(Path.Combine(swap.Draft, "files.json.sig"), (signer ?? key).SignData(list, HashAlgorithmName.SHA256));
        swap.Commit();
    }
}
