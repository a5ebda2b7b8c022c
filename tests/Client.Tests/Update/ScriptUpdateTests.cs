/*
 * Runs whole starts of a small game against a local update server and checks which scripts end up
 * installed and which files were requested. A test first sets the scripts in the package, then
 * those on the server, and then starts the game; a later Publish or Package followed by another
 * start plays an update or a new installation. Installed sums up the script folder as text such as
 * "a=1 b=2". Faults make the server answer badly for a chosen file, and the server's own folder is
 * edited directly where a test needs a state that publishing wouldn't produce.
 */
using KX;
using KX.Const;
using KX.Manager;
using Velmora.Manager;

namespace Client.Tests.Update;

public sealed class ScriptUpdateTests : IDisposable
{
    private readonly UpdatedGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void Packaged_scripts_are_unpacked_and_only_changed_ones_are_downloaded()
    {
        game.Package(("a.lua", "1"), ("b.lua", "1"));
        game.Publish(("a.lua", "1"), ("b.lua", "1"));
        Assert.True(game.Start());
        Assert.Equal("a=1 b=1", UpdatedGame.Installed);
        // The published scripts equal the packaged ones, so only the lists may be fetched from the
        // script folder of the server.
        Assert.DoesNotContain(game.Server.Requests, static path => path.Contains("patchlua") && !path.Contains("files.json"));

        game.Publish(("a.lua", "1"), ("b.lua", "2"), ("c.lua", "2"));
        Assert.True(game.Start());
        Assert.Equal("a=1 b=2 c=2", UpdatedGame.Installed);
        Assert.Equal((2, 1f), (game.Updater.luaVer.luaVer, game.Model.progress));
        // The requests of both starts are still recorded here, so this shows that a.lua, unchanged
        // throughout, was not downloaded in either.
        Assert.DoesNotContain(game.Server.Requests, static path => path.EndsWith("a.lua"));
    }

    [Fact]
    public void A_start_without_updates_requests_only_the_configuration_and_the_newest_edition()
    {
        game.Package(("a.lua", "1"));
        game.Publish(("a.lua", "2"));
        Assert.True(game.Start());
        // Forgets the requests of the first start, which had to download a.lua, so that only those
        // of the second are compared.
        game.Server.Requests.Clear();
        Assert.True(game.Start());
        // The edition is requested twice: before and after the code is loaded.
        Assert.Equal(["STAB/1/edition.json", "STAB/1/edition.json.sig", "update.json"], game.Server.Requests.Distinct().Order());
    }

    [Fact]
    public void The_scripts_of_a_new_package_replace_those_of_earlier_updates()
    {
        game.Package(("a.lua", "1"), ("b.lua", "1"));
        game.Publish(("a.lua", "1"), ("b.lua", "2"), ("c.lua", "2"));
        Assert.True(game.Start());
        // The new package has its own a.lua and b.lua but no c.lua. The c.lua left by the earlier
        // update must therefore disappear, and only b.lua differs from what is published now.
        game.Package(("a.lua", "3"), ("b.lua", "2"));
        game.Publish(("a.lua", "3"), ("b.lua", "3"));
        Assert.True(game.Start());
        Assert.Equal("a=3 b=3", UpdatedGame.Installed);
    }

    [Fact]
    public void A_mistyped_address_in_the_update_configuration_does_not_prevent_the_start()
    {
        game.Package(("a.lua", "1"));
        game.Publish(("a.lua", "2"));
        Assert.True(game.Start());
        game.Publish(("a.lua", "3"));
        string settings = Path.Combine(Folders.Lasting, "server/update.json");
        string said = File.ReadAllText(settings);
        // Two mistakes are tried, both a missing colon after "http": first in a redirection for
        // the running version of the game, then in the addresses that the file already has. The
        // start must succeed with the installed a=2, although a=3 is published.
        foreach (string mistake in (string[])[said.Replace("{", $$"""{ "appVersion": "{{Application.Version}}", "redirectUrl": "http//example.org/review.json","""), said.Replace("http:", "http")])
        {
            File.WriteAllText(settings, mistake);
            Assert.True(game.Start());
            Assert.Equal("a=2", UpdatedGame.Installed);
        }
    }

    [Fact]
    public async Task Update_requests_switch_to_the_fallback_address_only_after_two_consecutive_failures()
    {
        game.Package(("a.lua", "1"));
        game.Publish(("a.lua", "2"));
        string settings = Path.Combine(Folders.Lasting, "server/update.json");
        // Serves the same folder under a second address, which the configuration is made to name.
        // The game's own server stays reachable and is the fallback.
        using var files = new FaultyUpdateServer(Path.Combine(Folders.Lasting, "server"));
        File.WriteAllText(settings, File.ReadAllText(settings).Replace(game.Server.Address, files.Address));
        var handler = new UpdaterHandler();
        var reading = FrameworkFacade.asyncManager.StartRoutine(handler.Initialize(null!));
        Assert.True(TemporaryGame.RunUntil(() => reading.IsDone));
        handler.InitPackageVersion();
        // The success that ends the first round must reset the count of failures. Otherwise the
        // first failure of the second round would be the second in a row, and Find would switch
        // instead of throwing.
        foreach (int failures in (int[])[1, 2])
        {
            for (int i = 0; i < failures; i++)
            {
                files.Faults["edition.json"] = FaultyUpdateServer.Fault.Nonsense;
                // A fault is used up by one request. The second one is therefore left for the call
                // of Find after the loop, which has to meet it, switch to the fallback and still
                // succeed.
                if (i == 0) await Assert.ThrowsAsync<IOException>(Find);
            }

            await Find();
            Assert.Equal(failures == 1 ? files.Address : game.Server.Address, handler.addresses.Root);
        }

        Task Find() => ((IUpdaterHandler)handler).FindEdition(timeout: 2);
    }

    [Fact]
    public void Scripts_are_downloaded_in_parallel_and_retried_after_failures()
    {
        (string, string)[] scripts = [.. Enumerable.Range(10, 40).Select(static i => ($"s{i}.lua", $"{i}"))];
        // The packaged a.lua is missing from the published list, so it must be gone from the
        // installed scripts at the end.
        game.Package(("a.lua", "1"));
        game.Publish(scripts);
        // Slow answers make the requests overlap, so that the parallel downloads can be measured.
        // Three scripts then get a different fault in place of this one, and each must be loaded
        // by a retry within the same start.
        foreach (var (name, _) in scripts) game.Server.Faults[name] = FaultyUpdateServer.Fault.Slow;
        game.Server.Faults["s10.lua"] = FaultyUpdateServer.Fault.Missing;
        game.Server.Faults["s11.lua"] = FaultyUpdateServer.Fault.Nonsense;
        game.Server.Faults["s12.lua"] = FaultyUpdateServer.Fault.Stall;
        Assert.True(game.Start());
        Assert.Equal(string.Join(' ', scripts.Select(static script => $"s{script.Item2}={script.Item2}")), UpdatedGame.Installed);
        // At least 2 shows that downloads overlapped; the upper limit shows that the 40 scripts
        // were not all requested at once.
        Assert.InRange(game.Server.MaxInFlight, 2, 17);
    }

    [Fact]
    public void Changes_to_the_installed_scripts_are_reverted_at_the_next_start()
    {
        game.Package(("a.lua", "1"), ("b.lua", "1"));
        game.Publish(("a.lua", "1"), ("b.lua", "1"));
        Assert.True(game.Start());
        Touch();
        Assert.True(game.Start());
        Assert.Equal("a=1 b=1", UpdatedGame.Installed);

        // The first half restores scripts that came with the package, this one a script that came
        // from the server. The new list has no a.lua, so that one is removed.
        game.Publish(("b.lua", "2"));
        Assert.True(game.Start());
        Assert.Equal("b=2", UpdatedGame.Installed);
        Touch();
        Assert.True(game.Start());
        Assert.Equal("b=2", UpdatedGame.Installed);

        // Damages a listed script and adds one that no list names: the next start has to restore
        // the first and delete the second.
        static void Touch()
        {
            File.AppendAllText(LuaConst.luaScriptDir + "b.lua", "more");
            File.WriteAllText(LuaConst.luaScriptDir + "c.lua", "slipped in");
        }
    }

    [Fact]
    public void An_old_edition_on_the_server_cannot_downgrade_the_scripts()
    {
        game.Package(("a.lua", "1"));
        game.Publish(("a.lua", "2"));
        string list = Path.Combine(Folders.Lasting, "server/STAB/1/edition.json");
        byte[] oldList = File.ReadAllBytes(list), oldSignature = File.ReadAllBytes($"{list}.sig");
        game.Publish(("a.lua", "3"));
        Assert.True(game.Start());

        // Puts the old script back on the server before the old list and its signature are
        // restored. A downgrade would then find all it needs, including a genuine signature, so
        // only the comparison of versions can prevent it.
        game.Publish(("a.lua", "2"));
        File.WriteAllBytes(list, oldList);
        File.WriteAllBytes($"{list}.sig", oldSignature);
        Assert.True(game.Start());
        Assert.Equal(("a=3", 3), (UpdatedGame.Installed, game.Updater.luaVer.luaVer));
    }

    [Fact]
    public void A_newly_installed_build_of_the_game_receives_its_own_script_updates()
    {
        game.Package(("a.lua", "1"));
        game.Publish(("a.lua", "2"));
        Assert.True(game.Start());
        // The build changes before packaging and publishing, so that both belong to build 2. The
        // update installed for the first build must not hide the a=4 meant for the new one.
        game.SetBuild(2);
        game.Package(("a.lua", "3"));
        game.Publish(("a.lua", "4"));
        Assert.True(game.Start());
        Assert.Equal("a=4", UpdatedGame.Installed);
    }

    [Fact]
    public void A_script_list_cannot_write_outside_the_script_folder()
    {
        game.Package(("a.lua", "1"));
        // The second name leads two folders up from the script folder. The entry must be left out
        // without spoiling the rest of the update, so a.lua still arrives.
        game.Publish(("a.lua", "2"), ("../../outside.lua", "2"));
        Assert.True(game.Start());
        Assert.Equal("a=2", UpdatedGame.Installed);
        Assert.False(File.Exists(Path.Combine(LuaConst.luaScriptDir, "../../outside.lua")));
    }
}
