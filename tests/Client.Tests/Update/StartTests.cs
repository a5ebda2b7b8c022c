/*
 * Plays complete starts of the packed sample game, from the first object to the loaded login
 * scene, while updates are published to a local server or placed in a folder. A test publishes
 * with the key found in the package, points update.txt at the server, adds GlobalGenerator to
 * start the game and then runs frames until a message box or scene appears. It answers the box by
 * calling the action of its button. The packed game is shared between tests, so the address in
 * update.txt is restored after each of them, while the temporary game is discarded.
 */
using System.Security.Cryptography;
using Engine.Assets;
using KX;
using KX.Const;
using KX.Core;
using KX.Manager;
using Patcher;
using Startup;
using UpdateServer;

namespace Client.Tests.Update;

/// <summary>Starts the sample game up to the title screen, with newer scripts, bundles or code.</summary>
[Collection(typeof(PackedGames))]
public sealed class StartTests(PackedGame packed) : IDisposable
{
    private readonly TemporaryGame game = new(hasManagerObject: false);

    /// <summary>
    /// Read when the test object is created, and so before a test can replace the address.
    /// </summary>
    private readonly string addressBefore = packed.Read("update.txt");

    public void Dispose()
    {
        packed.Write("update.txt", addressBefore);
        game.Dispose();
    }

    [Fact]
    public void The_player_is_asked_to_retry_after_every_update_failure_until_the_newest_version_starts()
    {
        string folder = Directory.CreateDirectory(Path.Combine(Folders.Lasting, "server")).FullName;
        using var server = new FaultyUpdateServer(folder);
        packed.Use();
        // The key is read from the packaged folder, so packed.Use has to come first.
        using var key = PublisherKey.Load(Path.Combine(Folders.Packaged, "private.pem"));
        game.Write("program/client/game.dll", "code");
        Publish(1);
        Publish(2);
        // Keeps the lists of version 2 in memory, because the next publishing overwrites them on
        // the server.
        var old = ReadLists();
        Publish(3);
        // Packs the game again without news.lua. The script can then only come from the server,
        // which the check for the missing file in the loop relies on.
        packed.Use();
        packed.Write("update.txt", server.Address);
        server.Faults["update.json"] = FaultyUpdateServer.Fault.Nonsense;
        server.Faults["lua64_files.json.sig"] = FaultyUpdateServer.Fault.Nonsense;
        // An edition is being published: the scripts are already there, but not the lists that name them.
        var current = ReadLists();
        // The server now has the lists of version 2 but the script of version 3. The content of
        // news.lua doesn't match its list, which causes the third failure without a fault being
        // set.
        Write(old);

        GameCode.FindNewest();
        new GameObject("start").AddComponent<GlobalGenerator>();
        // The files are in the order in which the start needs them, so each retry gets past one
        // problem and stops at the next. The first two faults are used up by one request each; the
        // third problem lasts until the lists are replaced.
        foreach (string troubled in (string[])["update.json", "lua64_files.json.sig", "news.lua"])
        {
            MessageBox? box = null;
            Assert.True(TemporaryGame.RunUntil(() => box = GameObject.Find("UICanvas/MessageBox").OrNull()?.GetComponent<MessageBox>()), troubled);
            Assert.Contains(Texts.NoAnswer, box!.msgBoxInfo.content);
            Assert.Contains(server.Requests, path => path.EndsWith(troubled));
            Assert.False(File.Exists(LuaConst.luaScriptDir + "news.lua"));
            // The publishing is completed before the button is pressed, so that this last retry
            // finds lists and script of the same version.
            if (troubled == "news.lua") Write(current);
            box.msgBoxInfo.btnRAction!(box);
            // Gives the answered box a frame to go away; otherwise the next search could find it
            // again instead of a new one.
            GameLoop.RunFrame(0.02);
        }

        Assert.True(TemporaryGame.RunUntil(() => Scenes.Get("login") is { IsLoaded: true }));
        Assert.Equal([3L], AppFacade.luaManager.DoString("return require('news')"));

        // Packs a script that returns the version and publishes that package. It waits for the
        // end, so the lists are complete when ReadLists is called, and a failure ends the test at
        // once.
        void Publish(int version)
        {
            packed.Use(("news.lua", $"return {version}"));
            var site = new Site(folder, key, Folders.Packaged, server.Address);
            new Publisher(Folders.Packaged, Path.Combine(Folders.Lasting, "program"), site).Publish(new PatchKind(PatchTime.Login, PatchPrompt.Silent)).GetAwaiter().GetResult();
        }

        Dictionary<string, byte[]> ReadLists() =>
            ((string[])["edition.json", "edition.json.sig", "patchlua/lua64_files.json", "patchlua/lua64_files.json.sig"]).Select(name => $"{folder}/STAB/1/{name}").ToDictionary(static file => file, File.ReadAllBytes);

        static void Write(Dictionary<string, byte[]> files)
        {
            foreach (var (file, content) in files) File.WriteAllBytes(file, content);
        }
    }

    /// <summary>
    /// Editions 1 and 2 are both newer than the package, but the question covers the whole step.
    /// Accepting leads to edition 2; declining leaves 0, not 1, although edition 1 was silent.
    /// </summary>
    [Theory]
    [InlineData(true, 2)]
    [InlineData(false, 0)]
    public void The_player_can_decline_an_optional_resource_patch(bool isWanted, int edition)
    {
        const string panel = "gui/prefabs/menu_panel.prefab.bundle";
        string site = Directory.CreateDirectory(Path.Combine(Folders.Lasting, "server")).FullName, next = Path.Combine(Folders.Lasting, "next");
        using var server = new FaultyUpdateServer(site);
        packed.Use();
        using var key = PublisherKey.Load(Path.Combine(Folders.Packaged, "private.pem"));
        game.Write("program/client/game.dll", "code");
        // The changes are made to a copy, so that the packaged game that is started stays at the
        // state before the patch.
        TemporaryFolder.Copy(Folders.Packaged, next);
        // Without the files for developers, which the first update would remove.
        PublishedScripts.Pack(next, Path.Combine(Folders.Packaged, PublishedScripts.Archive));
        Publish(PatchPrompt.Silent);
        // One more character changes the size and hash of the bundle. Its record has to be written
        // again afterwards, because the list must describe the file as it is published.
        File.AppendAllText($"{next}/bundles/{panel}", "+");
        var list = FileRecords.Read($"{next}/res_files.json");
        list.Add(panel, File.ReadAllBytes($"{next}/bundles/{panel}"));
        File.WriteAllBytes($"{next}/res_files.json", list.ToJson());
        Publish(PatchPrompt.Ask);
        packed.Write("update.txt", server.Address);

        GameCode.FindNewest();
        new GameObject("start").AddComponent<GlobalGenerator>();
        MessageBox? box = null;
        Assert.True(TemporaryGame.RunUntil(() => box = GameObject.Find("UICanvas/MessageBox").OrNull()?.GetComponent<MessageBox>()));
        (isWanted ? box!.msgBoxInfo.btnRAction : box!.msgBoxInfo.btnLAction)!(box);
        Assert.True(TemporaryGame.RunUntil(() => Scenes.Get("login") is { IsLoaded: true }));
        // Declining must still leave a whole installation. The bundle appears in the folder for
        // downloads only if the patch was accepted, since the packaged one is stored elsewhere.
        Assert.Equal((edition, true, isWanted), (Edition.Installed.Version, Edition.Installed.IsWhole, File.Exists(Path.Combine(Folders.Lasting, "bundles", panel))));

        void Publish(PatchPrompt asking) =>
            new Publisher(next, Path.Combine(Folders.Lasting, "program"), new Site(site, key, next, server.Address)).Publish(new PatchKind(PatchTime.Login, asking)).GetAwaiter().GetResult();
    }

    [Fact]
    public void A_downloaded_method_patch_is_installed_for_the_next_start_and_asks_for_a_restart_once()
    {
        packed.Use();
        using var key = PublisherKey.Load(Path.Combine(Folders.Packaged, "private.pem"));
        var patch = new MemoryStream();
        // The same assembly serves as old and new version, as the test is about installing a patch
        // and not about its effect.
        PatchMaker.Make(typeof(RemendoManager).Assembly.Location, typeof(RemendoManager).Assembly.Location, patch);
        AddBundle("remendo/patches.txt", "Client"u8.ToArray());
        // The signature is appended directly to the patch, so both form a single asset.
        AddBundle("remendo/client.patch.bytes", [.. patch.ToArray(), .. key.SignData(patch.ToArray(), HashAlgorithmName.SHA256)]);

        new GameObject("start").AddComponent<GlobalGenerator>();
        MessageBox? box = null;
        Assert.True(TemporaryGame.RunUntil(() => box = Scenes.FindComponent<MessageBox>()));
        Assert.Equal(Texts.RestartForCode, box!.msgBoxInfo.content);
        Assert.True(File.Exists(Path.Combine(Folders.Lasting, "STAB/remendo/Client.patch.bytes")));

        // Removes the first box and lets a frame pass, so that the search at the end can only find
        // a box opened by the second run. That run meets the patch already installed and must not
        // ask again.
        EngineObject.Destroy(box.GameObject);
        GameLoop.RunFrame(0.02);
        var again = FrameworkFacade.asyncManager.StartRoutine(RemendoManager.RemendoRestart());
        Assert.True(TemporaryGame.RunUntil(() => again.IsDone));
        Assert.Null(Scenes.FindComponent<MessageBox>());
    }

    /// <summary>Writes a bundle with one text asset to the folder for manual tests, from which the game also loads bundles.</summary>
    private void AddBundle(string path, byte[] content) => WriteText(game.Write($"TMP/bundles/{path}.bundle", ""), path, content);

    /// <summary>Creates a bundle with one text asset.</summary>
    /// <param name="bundle">The file to write.</param>
    /// <param name="path">The path of the asset.</param>
    internal static void WriteText(string bundle, string path, byte[] content)
    {
        var asset = new AssetWriter();
        AssetKinds.Find("text")!.EncodeAny(new TextAsset(content), asset);
        // Replaces a file that already exists, such as the empty one that AddBundle creates to get
        // the path.
        using var file = File.Create(bundle);
        // The bundle is named by the full path, but the asset only by its file name without the
        // last extension: "remendo/client.patch.bytes" gives "client.patch".
        BundleWriter.Write(file, $"{path}.bundle", [PackedAsset.Create(Path.GetFileNameWithoutExtension(path), "text", asset.Data.Written)]);
    }
}
