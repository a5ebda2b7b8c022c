/*
 * Tests how the game installs, repairs and replaces its resource bundles from packages and
 * published patches. Each update test packages bundles, publishes editions on a local server,
 * which may be told to fail, and calls Start, which runs the update and tells whether it
 * succeeded. Read then gives the content of an installed bundle, or null if there is none. Later
 * calls of Start continue with the files that earlier ones left on the disk, so their order
 * matters.
 */
using KX.Const;
using KX.Manager;
using KX.Utility;
using Startup;
using UpdateServer;

namespace Client.Tests.Update;

public sealed class BundleUpdateTests : IDisposable
{
    private readonly UpdatedGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void Patches_add_replace_and_delete_bundles()
    {
        // The # would begin a fragment if it were put into an address unescaped, so this name
        // tests that, too.
        game.PackageBundles(("lamp", "1"), ("house#night", "1"), ("bundles", "1"));
        game.PublishBundles(PatchTime.Login, ("lamp", "1"), ("house#night", "1"), ("bundles", "1"));
        game.PublishBundles(PatchTime.Login, ("lamp", "1"), ("house#night", "2"), ("bundles", "2"), ("bridge", "2"));
        game.Server.Faults["bridge"] = FaultyUpdateServer.Fault.Nonsense;
        // Each fault occurs once, so a repeated request gets the real file.
        game.Server.Faults["diff_info.json"] = FaultyUpdateServer.Fault.Stall;
        Assert.True(game.Start());
        Assert.Equal(("1", "2", "2", "2"), (game.Read("lamp"), game.Read("house#night"), game.Read("bundles"), game.Read("bridge")));
        // The lamp is the same in both editions and isn't requested from the second.
        Assert.DoesNotContain(game.Server.Requests, static path => path.EndsWith("res_2/lamp"));

        game.PublishBundles(PatchTime.Login, ("lamp", "3"), ("house#night", "1"), ("bundles", "3"));
        Assert.True(game.Start());
        // The third edition has no bridge, so it is deleted; house#night returns to the content it
        // had in the package.
        Assert.Equal(("3", "1", null), (game.Read("lamp"), game.Read("house#night"), game.Read("bridge")));
    }

    [Fact]
    public void An_updated_bundle_that_was_deleted_from_the_disk_is_downloaded_again()
    {
        game.PackageBundles(("house#night", "1"), ("bundles", "1"));
        game.PublishBundles(PatchTime.Login, ("house#night", "2"), ("bundles", "2"), ("bridge", "2"));
        Assert.True(game.Start());
        // Nothing new is published, so the next start has to notice the missing file itself.
        File.Delete(Path.Combine(Folders.Lasting, "bundles/bridge"));
        Assert.True(game.Start());
        Assert.Equal(("2", "2"), (game.Read("house#night"), game.Read("bridge")));
    }

    [Fact]
    public void A_damaged_bundle_of_the_right_length_is_downloaded_again_after_it_could_not_be_read()
    {
        game.PackageBundles(("lamp", "1"), ("bundles", "1"));
        game.PublishBundles(PatchTime.Login, ("lamp", "1"), ("bundles", "2"), ("bridge", "2"));
        Assert.True(game.Start());

        // This file can't be read as a bundle, but isn't damaged: it has the published content.
        int requests = game.Server.Requests.Count(static path => path.EndsWith("/bundles"));
        // Without this check, the comparison below would also hold if nothing had been requested.
        Assert.NotEqual(0, requests);
        Assert.Null(game.Open("bundles"));
        Assert.True(game.Start());
        Assert.Equal(requests, game.Server.Requests.Count(static path => path.EndsWith("/bundles")));

        // The false content is as long as the published "2", so its length doesn't reveal the
        // damage. The failed Open has to mark the file for the next start.
        File.WriteAllText(game.Handler.GetBundlePath("bridge", out _), "3");
        Assert.Null(game.Open("bridge"));
        Assert.True(game.Start());
        Assert.Equal("2", game.Read("bridge"));

        // Reading this file causes an I/O error, as bad sectors of a disk do.
        Assert.True(new ResFilesInfo("1", 1).MarkIfDamaged("/proc/self/mem"));
    }

    [Fact]
    public void A_new_package_uses_its_own_bundles_instead_of_those_downloaded_for_the_previous_package()
    {
        game.PackageBundles(("lamp", "1"), ("bundles", "1"));
        game.PublishBundles(PatchTime.Login, ("lamp", "3"), ("bundles", "3"));
        Assert.True(game.Start());
        Assert.Equal("3", game.Read("lamp"));

        game.SetBuild(2);
        game.PackageBundles(("lamp", "4"), ("bundles", "4"));
        Assert.True(game.Start());
        Assert.Equal("4", game.Read("lamp"));
    }

    [Fact]
    public void A_rollback_interrupted_by_a_disk_error_continues_at_the_next_start()
    {
        game.PackageBundles(("lamp", "1"));
        game.PublishBundles(PatchTime.Login, ("lamp", "2"));
        Assert.True(game.Start());
        Edition.RecordLoss();
        File.WriteAllText(Path.Combine(Folders.Lasting, "update_temp.json"), """{ "enableUpdater": false }""");
        // A file where a folder belongs makes the rollback fail.
        string obstacle = Path.Combine(Folders.Lasting, "ex");
        File.WriteAllText(obstacle, "");
        Assert.Throws<PlatformException>(() => game.Start());

        File.Delete(obstacle);
        Assert.True(game.Start());
        // The updater is switched off, so this content comes from the disk and not from another
        // download.
        Assert.Equal("2", game.Read("lamp"));
    }

    [Fact]
    public void Patches_can_be_installed_before_the_login_or_during_play_or_preloaded_for_a_later_release()
    {
        game.PackageBundles(("lamp", "1"));
        game.PublishBundles(PatchTime.Login, ("lamp", "1"));
        game.PublishBundles(PatchTime.Play, ("lamp", "2"), ("boat", "2"));
        game.PublishBundles(PatchTime.Release, ("lamp", "3"), ("boat", "2"));
        Assert.True(game.Start());
        // The play patch replaces the existing lamp at the start already, but its new boat waits
        // for the download during play.
        Assert.Equal(("2", null), (game.Read("lamp"), game.Read("boat")));

        var resources = ResourcesUpdater.instance;
        Assert.True(resources.GetExResSize() > 0);
        resources.InGameStartDownPatch(resources.exPatchList, PatchType.Ex);
        resources.InGameStopDownPatch();
        resources.InGameContinueDownPatch();
        // Stopping and continuing must not lose a patch: all three have to be listed in the end.
        Assert.True(TemporaryGame.RunUntil(() => resources.IsDone() && resources.resVer.patchList.Count == 3));
        // The lamp of the release patch is loaded by now, but "2" stays in use until a login patch
        // contains the "3".
        Assert.Equal(("2", "2", 0), (game.Read("lamp"), game.Read("boat"), resources.GetExResSize()));

        game.PublishBundles(PatchTime.Login, ("lamp", "3"), ("boat", "2"));
        int requests = game.Server.Requests.Count(static path => path.EndsWith("lamp"));
        Assert.True(game.Start());
        Assert.Equal(("3", "2"), (game.Read("lamp"), game.Read("boat")));
        // The preloaded file serves the new edition, so no lamp is requested.
        Assert.Equal(requests, game.Server.Requests.Count(static path => path.EndsWith("lamp")));
    }

    [Fact]
    public void A_small_package_downloads_its_missing_bundles_during_play_and_later_their_updates()
    {
        (string, string)[] whole = [("lamp", "1"), ("cave/1", new string('1', 300_000)), ("cave/2", "2"), ("mine", "3")];
        // The bundles under cave/ and the mine are left out of the small package as two later
        // groups, and so are the scripts under makers/.
        File.WriteAllText(Path.Combine(Folders.Packaged, "packages.json"), """{ "later": [["cave/"], ["mine"]], "makers": ["makers/"] }""");
        game.Package(("main.lua", "1"), ("makers/stage.lua", "1"));
        game.PackageBundles(whole);
        game.PublishBundles(PatchTime.Login, whole);
        string small = Path.Combine(Folders.Lasting, "small");
        GamePackage.Make(Folders.Packaged, small, isSmall: true);
        Folders.Packaged = small;
        Assert.True(game.Start());
        Assert.Equal(("1", null, "main=1"), (game.Read("lamp"), game.Read("cave/2"), UpdatedGame.Installed));
        Assert.False(Directory.Exists(LuaConst.luaScriptDir + "makers"));

        // A new edition is published meanwhile, whose changed files would not fit to the running game.
        game.Server.Faults["cave/1"] = FaultyUpdateServer.Fault.Stall;
        var downloads = TargetResourcesUpdater.Instance;
        downloads.StartSmallBundlesDownload();
        whole[2] = ("cave/2", "4");
        game.PublishBundles(PatchTime.Login, whole);
        Assert.True(TemporaryGame.RunUntil(() => downloads.isForNextStart));
        // cave/1 is the same in both editions and gets installed. cave/2 changed from "2" to "4"
        // while the game ran, so it waits for the next start.
        Assert.Equal((300_000, null, false), (game.Read("cave/1")?.Length, game.Read("cave/2"), downloads.isSmallABDownloadFinished));

        Assert.True(game.Start());
        downloads = TargetResourcesUpdater.Instance;
        game.Server.Faults["cave/2"] = FaultyUpdateServer.Fault.Nonsense;
        // The large cave/1 already counts as loaded and the two small bundles are missing, so the
        // amount lies above zero and below the total.
        Assert.InRange(downloads.GetTargetDownloadSize(), 0.1, downloads.GetTargetTotalSize() - 1e-7);
        downloads.StartSmallBundlesDownload();
        downloads.StopSmallBundleDownload();
        downloads.StartSmallBundlesDownload();
        // Stopping and restarting in quick succession must not keep the download from completing.
        downloads.RestartDownload();
        Assert.True(TemporaryGame.RunUntil(() => downloads.isSmallABDownloadFinished));
        Assert.Equal((300_000, "4", "3"), (game.Read("cave/1")?.Length, game.Read("cave/2"), game.Read("mine")));
        Assert.Equal(downloads.GetTargetTotalSize(), downloads.GetTargetDownloadSize());

        // When all sub-packages are installed, the game is complete without a server, too.
        string ownSettings = Path.Combine(Folders.Lasting, "update_temp.json");
        File.WriteAllText(ownSettings, """{ "enableUpdater": false }""");
        Assert.True(game.Start());
        // The finished state has to be found on the disk here, because the updater is off.
        Assert.Equal((true, false), (TargetResourcesUpdater.Instance.isSmallABDownloadFinished, TargetResourcesUpdater.Instance.isForNextStart));
        File.Delete(ownSettings);

        // From now on, the sub-packages are updated like all other bundles.
        whole[2] = ("cave/2", "5");
        game.PublishBundles(PatchTime.Login, whole);
        Assert.True(game.Start());
        // The start itself now updates cave/2, without StartSmallBundlesDownload.
        Assert.Equal(("1", "5", "3"), (game.Read("lamp"), game.Read("cave/2"), game.Read("mine")));
    }

    [Fact]
    public void The_bandwidth_limiter_slows_down_a_fast_download()
    {
        var speed = new BandwidthLimiter(1_000_000);
        double start = Time.RealTime;
        for (int received = 0; received <= 700_000; received += 50_000) speed.ThrottleTotal(received);
        // ThrottleTotal takes the running total, not the increase. At 1,000,000 a second, 700,000
        // take about 0.7 seconds; without a limit the loop would end almost at once.
        Assert.InRange(Time.RealTime - start, 0.4, 4);
    }
}
