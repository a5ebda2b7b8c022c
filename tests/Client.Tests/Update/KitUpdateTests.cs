/*
 * Tests updates through the update kits, from publishing to the installed files, against a local
 * server. Most tests publish with UpdatedGame and then either start the game by the kits or
 * examine the published site. Others drive SurgelUpdater or SurgelMgr directly, with proxies or a
 * pretended phone recording what the kit asks for. The folders, the updater instances and
 * IQuivLibrary.Installed are static, so tests that change them depend on the order of their steps.
 */
using System.Reflection;
using System.Text.Json;
using KX.Const;
using KX.Core;
using KX.Manager;
using Nimbrel.Surgel;
using Nimbrel.Torrin;
using QuivMobile;
using UpdateServer;

namespace Client.Tests.Update;

public sealed class KitUpdateTests : IDisposable
{
    private readonly UpdatedGame game = new();

    public KitUpdateTests() => game.UseKits();

    public void Dispose() => game.Dispose();

    [Fact]
    public void The_publishers_kits_update_complete_and_repair_a_small_package_despite_failed_downloads()
    {
        string mine = new('1', 30_000), told = "";
        // The two groups in "later" name what the small package leaves out: everything below
        // cave/, and mine.
        File.WriteAllText(Path.Combine(Folders.Packaged, "packages.json"), """{ "later": [["cave/"], ["mine"]] }""");
        game.Package(("main.lua", "1"), ("old.lua", "1"));
        game.PackageBundles(("lamp", "1"), ("house", "1"), ("cave/1", "1"), ("mine", mine));
        // The first edition has the same bundles as the full package, so the small one differs
        // from it only by what was left out.
        game.PublishBundles(PatchTime.Login, ("lamp", "1"), ("house", "1"), ("cave/1", "1"), ("mine", mine));
        string small = Path.Combine(Folders.Lasting, "small");
        GamePackage.Make(Folders.Packaged, small, isSmall: true);
        (string packaged, Folders.Packaged) = (Folders.Packaged, small);
        Assert.True(game.StartByKits());
        // cave/1 is null because the small package lacks it and the start doesn't wait for it.
        Assert.Equal(("main=1 old=1", "1", null), (UpdatedGame.Installed, game.Read("lamp"), game.Read("cave/1")));
        Assert.DoesNotContain(game.Server.Requests, static path => path.EndsWith("lamp") && path.StartsWith("kit"));

        // Failed downloads are retried, and modified scripts are replaced.
        Folders.Packaged = packaged;
        // Folders.Packaged points to the full package while publishing, and to the small one again
        // before the game starts.
        game.Publish(("main.lua", "2"), ("new.lua", "2"));
        game.PublishBundles(PatchTime.Login, ("lamp", "2"), ("house", "1"), ("cave/1", "2"), ("mine", mine));
        Folders.Packaged = small;
        // This file exists before its version is installed, with the wrong content. The start has
        // to compare contents, not just look for the name.
        File.WriteAllText(LuaConst.luaScriptDir + "new.lua", "slipped in");
        game.Server.Faults["bundles/lamp"] = FaultyUpdateServer.Fault.Nonsense;
        game.Server.Faults["lua_files.json"] = FaultyUpdateServer.Fault.Missing;
        Assert.True(game.StartByKits());
        // old.lua isn't in the second version and must be gone; new.lua has the published content
        // in place of the modified one.
        Assert.Equal(("main=2 new=2", "2", "1"), (UpdatedGame.Installed, game.Read("lamp"), game.Read("house")));

        var downloads = TorrinManager.Instance;
        downloads.SetProgressValueCallBack((_, _, text) => told = text);
        downloads.StartSmallBundlesDownload();

        // An update that a script requests doesn't wait for the sub-packages, and these continue after it.
        bool isThere = false;
        // The sub-packages are stopped for the requested update. They aren't started again here,
        // so the wait for isSmallABDownloadFinished below shows that they continue by themselves.
        downloads.StopSmallBundleDownload();
        downloads.SetTorrinDownloadCallBack(() => isThere = true);
        Assert.Equal(ClientBuild.ResourceKind, downloads.SetGrayInfo(7));
        downloads.DoTorrinGrayUpDatePreGame();
        Assert.True(TemporaryGame.RunUntil(() => isThere));
        Assert.True(TemporaryGame.RunUntil(static () => TargetResourcesUpdater.Instance.isSmallABDownloadFinished));
        // cave/1 arrives directly as version 2, since version 1 was never installed.
        Assert.Equal(("2", mine), (game.Read("cave/1"), game.Read("mine")));
        Assert.NotEqual("", told);

        // A start without updates requests only the lists, and finds the installed files.
        game.Server.Requests.Clear();
        File.WriteAllText(LuaConst.luaScriptDir + "main.lua", "slipped in");
        Assert.True(game.StartByKits());
        Assert.Equal(("main=2 new=2", "2", "2"), (UpdatedGame.Installed, game.Read("lamp"), game.Read("cave/1")));
        // Leaving out the paths with "files.json" removes the lists of scripts and bundles. What
        // remains is the one repair of the modified main.lua.
        Assert.Equal("main.lua", Assert.Single(game.Server.Requests, static path => !path.Contains("files.json")).Split('/')[^1]);
    }

    [Fact]
    public void Publishing_requires_valid_update_channels_that_belong_to_the_package()
    {
        game.Package(("main.lua", "1"));
        // Versions 2 to 4 are published before the first start, which must go from 1 to 4 at once.
        for (int version = 2; version < 5; version++) game.Publish(("main.lua", $"{version}"));
        Assert.True(game.StartByKits());
        Assert.Equal("main=4", UpdatedGame.Installed);

        game.SetBuild(2);
        // Build 1 has used the channels 1 and 2. Each pair combines one of them with an unused
        // number, so a conflict in either position must be refused.
        foreach (var (channel, downloads) in ((int, int)[])[(1, 4), (3, 2)])
        {
            game.UseKits(channel, downloads);
            Assert.Contains("belongs to the build 1", Assert.Throws<ArgumentException>(() => game.Publish(("main.lua", "5"))).Message);
        }

        // Nothing is expected to answer at this address, so publishing must fail and name the
        // configuration file that contains it.
        game.UseKits(channel: 3, address: "http://127.0.0.1:9/");
        Assert.Contains("surgel_torrin_config.json", Assert.Throws<IOException>(() => game.Publish(("main.lua", "5"))).Message);
        game.UseKits(channel: 0);
        Assert.Contains("surgel_ChannelId", Assert.Throws<JsonException>(() => game.Publish(("main.lua", "5"))).Message);
        game.UseKits(channel: 3);
        game.Package(("main.lua", "5"));
        game.Publish(("main.lua", "5"));
        Assert.True(game.StartByKits());
        Assert.Equal("main=5", UpdatedGame.Installed);

        // The package was made for channel 3 and its players keep asking there, so an edition on
        // channel 5 wouldn't reach them.
        game.UseKits(channel: 5);
        Assert.Contains("ask at the channel 3", Assert.Throws<ArgumentException>(() => game.Publish(("main.lua", "6"))).Message);
        // Without surgel.txt the game doesn't use the kits, but players of the existing package
        // still get their downloads from kit channel 4.
        foreach (string folder in (string[])["packaged", "next"]) File.Delete(Path.Combine(Folders.Lasting, folder, "surgel.txt"));
        Assert.Contains("from the kit channel 4", Assert.Throws<ArgumentException>(() => game.Publish(("main.lua", "6"))).Message);
    }

    [Fact]
    public void Publishing_to_a_damaged_update_channel_fails_and_leaves_the_site_unchanged()
    {
        game.Package(("main.lua", "1"));
        game.Publish(("main.lua", "2"));
        string list = Path.Combine(Folders.Lasting, "server/kit/2/files.json"), edition = Path.Combine(Folders.Lasting, "server/STAB/1/edition.json");
        string editionBefore = File.ReadAllText(edition);
        // Makes sure that the next line damages a list in use and doesn't create a file that
        // nobody reads.
        Assert.True(File.Exists(list));
        File.WriteAllText(list, "damaged");
        Assert.Contains("Nothing was published", Assert.Throws<IOException>(() => game.Publish(("main.lua", "5"))).Message);
        // The edition is what the game without kits reads. It must be unchanged, so the damaged
        // list has to be noticed before anything is written.
        Assert.Equal(editionBefore, File.ReadAllText(edition));
    }

    [Fact]
    public void A_new_package_is_announced_on_the_update_channels_of_older_packages()
    {
        game.Package(("main.lua", "1"));
        game.Publish(("main.lua", "2"));
        game.SetBuild(2);
        game.UseKits(channel: 3);
        game.Package(("main.lua", "5"));
        game.Publish(("main.lua", "5"));

        string settings = Path.Combine(Folders.Lasting, "server/update.json");
        // Puts the property right after the opening brace, with a comma because others follow it.
        File.WriteAllText(settings, File.ReadAllText(settings).Replace("{", "{ \"apkVersion\": \"9.0.0\","));
        // The build gets the same version as the announcement, since publishing refuses settings
        // that offer another package.
        game.SetBuild(2, version: "9.0.0");
        game.Publish(("main.lua", "5"));
        // Channel 1 belongs to build 1. The publisher of build 2 uses channel 3, but has to write
        // the new version there too.
        Assert.Contains("9.0.0", File.ReadAllText(Path.Combine(Folders.Lasting, "server/kit/1/source/STAB/STAB.json")));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_newer_program_is_installed_only_if_the_player_accepts_it(bool isWanted)
    {
        game.PublishProgram("velmora-2.tar", new string('2', 3_000_000));
        var device = new Phone();
        IQuivLibrary.Installed = device;
        try
        {
            bool isOver = false;
            string? told = null;
            var updater = SurgelUpdater.Instance;
            (SurgelUpdater.gameUpdateUrl, SurgelUpdater.surgelChannelId) = (game.Server.Address, 1);
            // Answers the question at once, from within the callback that asks it.
            updater.showUpdateChoicesFunc = () => updater.UpdateChoose(isWanted);
            updater.progressValueFunc = (_, _, text) => told = text;
            updater.surgelAllUpdateSuccessCallBack = () => isOver = true;
            // A program that was not installed is offered again.
            for (int start = 0; start < 2; start++)
            {
                (isOver, device.Package) = (false, null);
                updater.SurgelDoGrayAppUpdate();
                // The condition also does the work: each check advances the updater by one step,
                // until it is over or the phone has received a program.
                Assert.True(TemporaryGame.RunUntil(() =>
                {
                    updater.SurgelUpdate();
                    return isOver || device.Package is not null;
                }));
                // Accepting gives both a package and progress texts; declining must give neither,
                // so nothing is downloaded.
                Assert.Equal((isWanted, isWanted), (device.Package is not null, told is not null));
                if (isWanted) Assert.Equal(3_000_000, new FileInfo(device.Package!).Length);
            }
        }
        finally
        {
            // The property is static, and later tests would otherwise get this phone.
            IQuivLibrary.Installed = null;
        }
    }

    /// <summary>A failed download wraps the error of the file.</summary>
    [Fact]
    public void The_local_update_kit_recognizes_the_exceptions_of_a_full_disk()
    {
        // The second argument becomes the HResult. The other exception has only a general message,
        // so Explain must look at its inner exception.
        var full = new IOException("No space left on device", 28);
        foreach (var exception in (IOException[])[full, new IOException("The download failed.", full)])
            Assert.Equal(QuivErrorType.NoSpace, LocalUpdateKit.Explain(exception).Type);
    }

    [Fact]
    public void If_the_retry_of_a_failed_update_cannot_start_the_player_is_asked_again()
    {
        var asked = DispatchProxy.Create<SurgelCallBackInterface, CallRecorder>();
        var kit = new SurgelMgr(asked, SurgelUpdater.Instance);
        kit.InitUpdateMgr(new UpdateInitInfo { updateInitType = UpdateInitType.OnlySource, gameUpdateUrl = "http://127.0.0.1:9/" }, needFirstExtract: false, StringInitType.English);
        Assert.True(kit.StartUpdateService());
        ((IVersionCallBack)kit).OnError(0, 1);
        kit.DriveUpdateService();
        // Without an installed library, each further attempt fails at its start.
        IQuivLibrary.Installed = null;
        kit.Continue();
        kit.Continue();
        // One question comes from the reported error and one from each of the two calls of
        // Continue. The whole list is compared, so any other callback would fail the test, too.
        Assert.Equal(Enumerable.Repeat(nameof(SurgelCallBackInterface.OnUpdateMessageBoxInfo), 3), ((CallRecorder)asked).Calls);
    }

    [Fact]
    public void The_local_update_kit_saves_resources_in_their_own_folder()
    {
        game.Package(("main.lua", "1"));
        game.Publish(("main.lua", "2"));
        IQuivLibrary.Installed ??= new LocalUpdateKit();
        var asked = DispatchProxy.Create<SurgelCallBackInterface, CallRecorder>();
        var kit = new SurgelMgr(asked, DispatchProxy.Create<SurgelDateInterface, SeparateFolders>());
        var info = new UpdateInitInfo { updateInitType = UpdateInitType.OnlySource, gameUpdateUrl = game.Server.Address, updateChannelId = 1 };
        kit.InitUpdateMgr(info, needFirstExtract: false, StringInitType.English);
        Assert.True(kit.StartUpdateService());
        // Continue is called at each step, which answers any question of the kit without waiting
        // for a player.
        Assert.True(TemporaryGame.RunUntil(() =>
        {
            kit.DriveUpdateService();
            kit.Continue();
            return ((CallRecorder)asked).Calls.Contains(nameof(SurgelCallBackInterface.OnNoticeUpdateSuccess));
        }));
        // SeparateFolders names each folder after the method that returned it, so the path proves
        // which method the kit asked.
        Assert.True(File.Exists(Path.Combine(Folders.Lasting, nameof(SurgelDateInterface.GetUpdateSourceSavePath), TorrinUpDater.gameConfigPath)));
    }

    /// <summary>
    /// DispatchProxy derives a class from this one at run time and sends each call of the interface
    /// to Invoke, so it can't be sealed.
    /// </summary>
    public class CallRecorder : DispatchProxy
    {
        public List<string> Calls { get; } = [];

        protected override object? Invoke(MethodInfo? method, object?[]? arguments)
        {
            Calls.Add(method!.Name);
            return null;
        }
    }

    /// <summary>Returns a different folder for each method, named after it.</summary>
    public class SeparateFolders : DispatchProxy
    {
        /// <summary>
        /// GetUpdateSourceSavePath, for example, gives a folder of that name below Folders.Lasting.
        /// Methods without "Path" at the end get a version text.
        /// </summary>
        protected override object? Invoke(MethodInfo? method, object?[]? arguments) =>
            method!.Name.EndsWith("Path", StringComparison.Ordinal) ? Path.Combine(Folders.Lasting, method.Name) : "1.0.0.1";
    }

    /// <summary>The local update kit, on a device that accepts every program for installation but only records its path.</summary>
    private sealed class Phone : IQuivLibrary
    {
        private readonly LocalUpdateKit kit = new();

        public string? Package { get; set; }

        public IVersionMgr CreateVersionManager() => kit.CreateVersionManager();

        public ITorrinMgr CreateTorrinManager() => kit.CreateTorrinManager();

        public int installAPK(string path)
        {
            Package = path;
            return 0;
        }

        public string GetApkAbsPath() => "error";
    }
}
