using System.Collections;
using System.IO.Compression;
using System.Security.Cryptography;
using System.Text.Json;
using Client.Tests.Core;
using KX;
using KX.Const;
using KX.Manager;
using KX.Utility;
using UpdateServer;
using Velmora.Manager;

namespace Client.Tests.Update;

/// <summary>A game with a few scripts, and the server that has newer ones.</summary>
internal sealed class UpdatedGame : IDisposable
{
    private readonly string packagedBefore = Folders.Packaged;
    private readonly string cacheBefore = Folders.Cache;
    private readonly GameInFolder game = new();
    private readonly ECDsa key = ECDsa.Create(ECCurve.NamedCurves.nistP256);

    public UpdatedGame()
    {
        string root = Folders.Lasting;
        Folders.Cache = Path.Combine(root, "cache");
        Folders.Packaged = Directory.CreateDirectory(Path.Combine(root, "packaged")).FullName;
        Server = new TroubledServer(Directory.CreateDirectory(Path.Combine(root, "server")).FullName);
        game.Write("packaged/publisher.pem", key.ExportSubjectPublicKeyInfoPem());
        game.Write("packaged/update.txt", Server.Address);
        SetBuild(1);
        game.Write("packaged/lua_info.json", """{ "luaVer": 1 }""");
        game.Add<AsyncRequestManager>();
    }

    public TroubledServer Server { get; }

    public LuaUpdater Updater { get; private set; } = new();

    public UpdaterUIModel Model { get; private set; } = new();

    /// <summary>The scripts that would run now: "a=1 b=1".</summary>
    public static string Installed => string.Join(' ', Directory.GetFiles(LuaConst.luaScriptDir, "*.lua").Order()
        .Select(static file => $"{Path.GetFileNameWithoutExtension(file)}={File.ReadAllText(file)}"));

    /// <summary>Says which build the package is, and whatever is published from now on.</summary>
    public void SetBuild(int number)
    {
        foreach (string folder in (string[])["packaged", "next"]) game.Write($"{folder}/version.json", $$"""{ "buildVer": "{{number}}", "isBase": true }""");
    }

    /// <summary>Makes the package, with these scripts in it.</summary>
    public void Package(params (string Name, string Text)[] scripts) => Pack("packaged/lua64.zip", scripts);

    /// <summary>Gives the server newer scripts.</summary>
    public void Publish(int version, params (string Name, string Text)[] scripts)
    {
        Pack("next/lua64.zip", scripts);
        new Publisher(Path.Combine(Folders.Lasting, "server"), key).PublishScripts(Path.Combine(Folders.Lasting, "next"), version, Server.Address);
    }

    /// <summary>Goes the way of a start, as far as the scripts are concerned.</summary>
    public bool Start()
    {
        (Updater, Model) = (new LuaUpdater(), new UpdaterUIModel());
        return Start(Updater, Model);
    }

    public static bool Start(LuaUpdater updater, UpdaterUIModel model)
    {
        var road = FrameworkFacade.asyncManager.StartRoutine(Road(updater, model));
        bool ended = GameInFolder.RunUntil(() => road.IsDone);
        Assert.True(road.Error is null, $"{road.Error}");
        return ended;
    }

    public void Dispose()
    {
        Server.Dispose();
        key.Dispose();
        game.Dispose();
        (Folders.Packaged, Folders.Cache) = (packagedBefore, cacheBefore);
    }

    private static IEnumerator Road(LuaUpdater updater, UpdaterUIModel model)
    {
        var handler = new UpdaterHandler();
        var packages = new PackageUpdater { updaterHandler = handler, updaterModel = model };
        (updater.updaterHandler, updater.updaterModel) = (handler, model);
        yield return handler.Initialize(null!);
        yield return updater.PreUnZipLua();
        yield return packages.Initialize(handler.pkgVer);
        yield return updater.Initialize();
        yield return updater.CheckLuaUpdate();
        yield return updater.LuaUpdateRoutine();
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
