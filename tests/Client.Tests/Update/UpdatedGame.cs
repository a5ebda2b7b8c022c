using System.Collections;
using System.IO.Compression;
using System.Security.Cryptography;
using System.Text.Json;
using Engine.Assets;
using KX;
using KX.Const;
using KX.Core;
using KX.Manager;
using KX.Utility;
using Startup;
using UpdateServer;
using Velmora.Manager;

namespace Client.Tests.Update;

/// <summary>A game with a few scripts and bundles, and an update server for it.</summary>
internal sealed class UpdatedGame : IDisposable
{
    private readonly string packagedBefore = Folders.Packaged;
    private readonly string cacheBefore = Folders.Cache;
    private readonly TemporaryGame game = new();
    private int build;
    private string code = "1";
    private readonly ECDsa key = ECDsa.Create(ECCurve.NamedCurves.nistP256);

    public UpdatedGame()
    {
        string root = Folders.Lasting;
        Folders.Cache = Path.Combine(root, "cache");
        Folders.Packaged = Directory.CreateDirectory(Path.Combine(root, "packaged")).FullName;
        Server = new FaultyUpdateServer(Directory.CreateDirectory(Path.Combine(root, "server")).FullName);
        game.Write("packaged/publisher.pem", key.ExportSubjectPublicKeyInfoPem());
        game.Write("packaged/update.txt", Server.Address);
        SetBuild(1);
        game.Write("packaged/lua_info.json", """{ "luaVer": 1 }""");
        PackageBundles();
        Package();
        game.Add<AsyncRequestManager>();
        game.Add<ResourcesManager>();
    }

    public FaultyUpdateServer Server { get; }

    public LuaUpdater Updater => LuaUpdater.instance!;

    public UpdaterUIModel Model => Updater.updaterModel;

    /// <summary>The paths of all bundles, as found by the last start.</summary>
    public ResourcesManagerHandler Handler { get; private set; } = new();

    /// <summary>The installed scripts with their content: "a=1 b=1".</summary>
    public static string Installed => string.Join(' ', Directory.GetFiles(LuaConst.luaScriptDir, "*.lua").Order()
        .Select(static file => $"{Path.GetFileNameWithoutExtension(file)}={File.ReadAllText(file)}"));

    /// <summary>Sets the build and version of the package, and of all that is published from now on.</summary>
    public void SetBuild(int number, string version = "")
    {
        build = number;
        foreach (string folder in (string[])["packaged", "next"]) game.Write($"{folder}/version.json", $$"""{ "buildVer": "{{number}}", "version": "{{version}}", "isBase": true }""");
    }

    /// <summary>Lets the publisher's kits update the game from now on.</summary>
    /// <param name="channel">The channel of the update kit.</param>
    /// <param name="downloads">The channel of the download kit; by default that of the update kit plus 1.</param>
    /// <param name="address">The server address for the download kit; by default that of the update kit.</param>
    public void UseKits(int channel = 1, int? downloads = null, string? address = null)
    {
        foreach (string folder in (string[])["packaged", "next"])
        {
            game.Write($"{folder}/surgel.txt", "");
            game.Write($"{folder}/surgel_torrin_config.json", $$"""
                { "": { "surgel_ChannelId": {{channel}}, "surgel_url": "{{Server.Address}}", "torrin_ChannelId": {{downloads ?? channel + 1}}, "torrin_url": "{{address ?? Server.Address}}" } }
                """);
        }
    }

    /// <summary>Publishes a newer program, which the update kit offers to players.</summary>
    /// <param name="name">The file name of the program.</param>
    public void PublishProgram(string name, string content)
    {
        var (site, files) = (OpenSite(Path.Combine(Folders.Lasting, "next")), new FileRecords());
        files.Add(name, System.Text.Encoding.UTF8.GetBytes(content));
        game.Write($"server/kit/1/program/{name}", content);
        site.WriteSigned($"{Server.Address}kit/1/program/files.json", files.ToJson(2));
    }

    /// <summary>Replaces the scripts of the package.</summary>
    public void Package(params (string Name, string Text)[] scripts) => Pack("packaged/lua64.zip", scripts);

    /// <summary>Publishes an edition with these scripts.</summary>
    public void Publish(params (string Name, string Text)[] scripts)
    {
        ChangeScripts(scripts);
        Publish(PatchTime.Login);
    }

    /// <summary>Sets the scripts of the next edition.</summary>
    public void ChangeScripts(params (string Name, string Text)[] scripts) => Pack("next/lua64.zip", scripts);

    /// <summary>Sets the content of the code file in the next edition.</summary>
    public void ChangeCode(string text) => code = text;

    /// <summary>Sets the bundles of the next edition.</summary>
    public void ChangeBundles(params (string Name, string Text)[] bundles) => PackBundles("next", bundles);

    /// <summary>Replaces the bundles of the package.</summary>
    public void PackageBundles(params (string Name, string Text)[] bundles) => PackBundles("packaged", bundles);

    /// <summary>Publishes an edition with these bundles.</summary>
    /// <param name="time">When players get the changed bundles.</param>
    public void PublishBundles(PatchTime time, params (string Name, string Text)[] bundles)
    {
        ChangeBundles(bundles);
        Publish(time);
    }

    /// <summary>Prepares the next edition for the publishing tool, and returns the arguments with which the tool publishes it.</summary>
    public string[] PrepareToolArguments()
    {
        game.Write("program/client/game.dll", code);
        game.Write("key/private.pem", key.ExportPkcs8PrivateKeyPem());
        // Without a record of the editions published so far, the tool refuses to publish.
        string keyFolder = Path.Combine(Folders.Lasting, "key");
        if (!File.Exists(Path.Combine(keyFolder, "published.json"))) new PublishedEditionRecord(keyFolder, OpenSite(Path.Combine(Folders.Lasting, "next"))).RecordEdition();
        return ["publish", .. ((string[])["next", "program", "server", "key/private.pem"]).Select(static name => Path.Combine(Folders.Lasting, name)), Server.Address];
    }

    /// <summary>Deletes all that was installed by updates, as for a new player.</summary>
    public static void DeleteInstallation()
    {
        foreach (string folder in (string[])["STAB", "client", "bundles", "good", "patch"])
            Folders.Delete(Path.Combine(Folders.Lasting, folder));
    }

    /// <summary>
    /// Publishes the next edition like the publishing tool, but within this process. If the build has no edition yet, the content of the package
    /// is published first.
    /// </summary>
    /// <param name="time">When players get the changed bundles.</param>
    private void Publish(PatchTime time)
    {
        string packaged = Path.Combine(Folders.Lasting, "packaged"), next = Path.Combine(Folders.Lasting, "next");
        if (!File.Exists(Path.Combine(Folders.Lasting, $"server/STAB/{build}/edition.json"))) Run(packaged, "1");
        foreach (string file in Directory.GetFiles(packaged).Where(file => !File.Exists(Path.Combine(next, Path.GetFileName(file)))))
            File.Copy(file, Path.Combine(next, Path.GetFileName(file)));
        Run(next, code);

        void Run(string folder, string code)
        {
            game.Write("program/client/game.dll", code);
            var publisher = new Publisher(folder, Path.Combine(Folders.Lasting, "program"), OpenSite(folder));
            foreach (string line in publisher.Publish(new PatchKind(time, PatchPrompt.Silent)).GetAwaiter().GetResult()) Log.Info(line);
        }
    }

    /// <summary>
    /// Runs only the steps of a start that finish the installation of the last run and find the installed bundles. Needs no server.
    /// </summary>
    public void FindBundles()
    {
        Handler = new ResourcesManagerHandler();
        Run(Find(Handler));
    }

    /// <summary>Returns the content of a bundle as the game would load it. Null when it is missing.</summary>
    public string? Read(string bundle) => Handler.GetBundlePath(bundle, out _) is var file && File.Exists(file) ? File.ReadAllText(file) : null;

    /// <summary>Opens the file of a bundle; null if it can't be read. Then runs a frame, in which the game checks such a file for damage.</summary>
    public Bundle? Open(string bundle)
    {
        Facade.GetManager<ResourcesManager>().handler = Handler;
        var opened = AssetStore.OpenBundle(Handler.GetBundlePath(bundle, out _));
        GameLoop.RunFrame(0.016);
        return opened;
    }

    /// <summary>Runs the update steps of a start, up to the title screen. False when the start ends with a restart.</summary>
    public bool Start()
    {
        Handler = new ResourcesManagerHandler();
        return Start(Handler);
    }

    /// <summary>
    /// Runs the update steps of a start that uses the publisher's kits, up to the title screen. False when the start ends with a restart.
    /// </summary>
    public bool StartByKits()
    {
        if (!FindCode()) return false;
        TorrinUpDater.Forget();
        Handler = new ResourcesManagerHandler { downloads = [TorrinUpDater.Instance] };
        return Run(KitStartSteps());
    }

    public static bool Start(ResourcesManagerHandler bundles)
    {
        if (!FindCode()) return false;
        GameCode.FindNewest();
        Edition.BeginTrial();
        if (!Run(StartSteps(bundles))) return false;
        CrashLoopGuard.Pass();
        LastWorkingVersion.BackUp();
        return true;
    }

    public void Dispose()
    {
        Server.Dispose();
        key.Dispose();
        game.Dispose();
        (Folders.Packaged, Folders.Cache) = (packagedBefore, cacheBefore);
    }

    private static bool FindCode()
    {
        // The last start may have ended with a restart.
        Application.QuitRequested = false;
        return CodeUpdate.Begin().Finish();
    }

    /// <summary>Runs the update steps of a new start, without the state of the last one. Returns false when the game restarts.</summary>
    private static bool Run(IEnumerator steps)
    {
        TargetResourcesUpdater.Forget();
        var routine = FrameworkFacade.asyncManager.StartRoutine(steps);
        // The game may restart with other code.
        bool ended = TemporaryGame.RunUntil(() => routine.IsDone || Application.QuitRequested) && !Application.QuitRequested;
        Assert.True(routine.Error is null, $"{routine.Error}");
        return ended;
    }

    private static IEnumerator Find(ResourcesManagerHandler bundles)
    {
        var (handler, model) = (new UpdaterHandler(), new UpdaterUIModel());
        yield return handler.Initialize(null!);
        yield return TargetResourcesUpdater.Instance.Init();
        yield return new PackageUpdater(handler, model).Initialize(handler.pkgVer);
        yield return new ResourcesUpdater(handler, model, bundles).Initialize();
    }

    private static IEnumerator StartSteps(ResourcesManagerHandler bundles)
    {
        var (handler, model) = (new UpdaterHandler(), new UpdaterUIModel());
        var packages = PackageUpdater.instance = new PackageUpdater(handler, model);
        var updater = LuaUpdater.instance = new LuaUpdater(handler, model);
        var resources = ResourcesUpdater.instance = new ResourcesUpdater(handler, model, bundles);
        yield return handler.Initialize(null!);
        yield return TargetResourcesUpdater.Instance.Init();
        yield return updater.PreUnZipLua();
        yield return packages.Initialize(handler.pkgVer);
        TargetResourcesUpdater.Instance.RestoreCurrentSubPackage();
        yield return updater.Initialize();
        yield return resources.Initialize();
        yield return new EditionUpdater(handler, model, updater, resources).Update();
    }

    private static IEnumerator KitStartSteps()
    {
        var (handler, surgel) = (new UpdaterHandler(), SurgelUpdater.Instance);
        bool isConfigured = false;
        surgel.configUpdateSuccessFunc = () => isConfigured = true;
        yield return handler.PreLoadBuildInPkgInfoForTorrin();
        surgel.SurgelDoGrayUpdate();
        while (!isConfigured)
        {
            surgel.SurgelUpdate();
            yield return null;
        }

        yield return handler.Initialize_Torrin(null!);
        if (surgel.isNewAPK()) yield return new LuaUpdater(handler, new UpdaterUIModel()).PreUnZipLua_SurgelTorrin();
        surgel.SetAppVer();
        yield return TorrinUpDater.Instance.UpdateCode();
        yield return TorrinUpDater.Instance.UpdateGame();
    }

    private Site OpenSite(string game) => new(Path.Combine(Folders.Lasting, "server"), key, game, Server.Address);

    private void PackBundles(string folder, (string Name, string Text)[] bundles)
    {
        var list = new FileRecords();
        foreach (var (name, text) in bundles)
        {
            game.Write($"{folder}/bundles/{name}", text);
            list.Add(name, System.Text.Encoding.UTF8.GetBytes(text));
        }

        File.WriteAllBytes(game.Write($"{folder}/res_files.json", ""), list.ToJson());
        game.Write($"{folder}/res_info.json", """{ "buildVer": "1", "resVer": 1 }""");
    }

    private void Pack(string path, (string Name, string Text)[] scripts)
    {
        string file = game.Write(path, "");
        using var zip = new ZipArchive(File.Create(file), ZipArchiveMode.Create);
        foreach (var (name, text) in scripts) Add(name, text);
        Add("lua64_files.json", JsonSerializer.Serialize(scripts.ToDictionary(
            static script => script.Name,
            static script => new { md5 = Convert.ToHexStringLower(MD5.HashData(System.Text.Encoding.UTF8.GetBytes(script.Text))), size = script.Text.Length })));

        void Add(string name, string text)
        {
            using var writer = new StreamWriter(zip.CreateEntry(name).Open());
            writer.Write(text);
        }
    }
}
