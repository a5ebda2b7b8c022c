using Client.Tests.Core;
using KX;
using KX.Const;
using KX.Manager;
using UpdateServer;

namespace Client.Tests.Update;

/// <summary>The whole start of the sample game, with a server that has newer scripts for it.</summary>
[Collection(typeof(PackedGames))]
public sealed class StartTests(PackedGame packed) : IDisposable
{
    private readonly GameInFolder game = new(hasManagerObject: false);

    private readonly string addressBefore = packed.Read("update.txt");

    public void Dispose()
    {
        packed.Write("update.txt", addressBefore);
        game.Dispose();
    }

    [Fact]
    public void The_player_decides_after_every_failure_and_in_the_end_plays_the_newest_version()
    {
        string folder = Directory.CreateDirectory(Path.Combine(Folders.Lasting, "server")).FullName;
        using var server = new TroubledServer(folder);
        packed.Use(("news.lua", "return 2"));
        using var key = Publisher.LoadKey(Path.Combine(Folders.Packaged, "private.pem"));
        new Publisher(folder, key).PublishScripts(Folders.Packaged, 2, server.Address);
        packed.Use();
        packed.Write("update.txt", server.Address);
        server.Troubles["update.json"] = TroubledServer.Trouble.Nonsense;
        server.Troubles["lua64_files.json.sig"] = TroubledServer.Trouble.Nonsense;

        new GameObject("start").AddComponent<GlobalGenerator>();
        foreach (string troubled in (string[])["update.json", "lua64_files.json.sig"])
        {
            MessageBox? box = null;
            Assert.True(GameInFolder.RunUntil(() => box = GameObject.Find("UICanvas/MessageBox").OrNull()?.GetComponent<MessageBox>()), troubled);
            Assert.Contains("网络超时", box!.msgBoxInfo.content);
            Assert.Contains(server.Requests, path => path.EndsWith(troubled));
            Assert.False(File.Exists(LuaConst.luaScriptDir + "news.lua"));
            box.msgBoxInfo.btnLAction!(box);
            GameLoop.RunFrame(0.02);
        }

        Assert.True(GameInFolder.RunUntil(() => Scenes.Get("login") is { IsLoaded: true }));
        Assert.Equal([2L], AppFacade.luaManager.DoString("return require('news')"));
    }
}
