/*
 * Checks what scripts and messages can do to GameManager: set the server clock, change the fog and
 * hear of network changes. The constructor writes a minimal main.lua, then adds the managers with
 * GameManager last. The tests act through Lua or messages and run frames to let time pass. Render
 * settings and the pretended network are static, so Dispose resets them before it ends the game.
 */
using Client.Tests.Core;
using Engine.Rendering;
using KX;
using KX.Manager;

namespace Client.Tests.Applications;

public sealed class GameManagerTests : IDisposable
{
    private readonly TemporaryGame game = new();

    public GameManagerTests()
    {
        // Has to be on disk before LuaManager is added, so that it is there whenever the scripts
        // are loaded.
        game.Write("STAB/lua/main.lua", """
            kx = {}
            function main() end
            """);
        game.Add<AsyncRequestManager>();
        game.Add<LuaManager>();
        game.Add<GameManager>();
        LuaResManager.SignLuaScriptAsInited();
    }

    public void Dispose()
    {
        RenderSettings.Current = new RenderSettings();
        Network.Pretend(null);
        game.Dispose();
    }

    [Fact]
    public void The_game_time_continues_from_the_last_server_time_after_a_reset_of_the_server_clock()
    {
        // Without a server time the game time equals the real time of the process. After the reset
        // below it must stay near 5000 instead of falling back to that.
        Assert.Equal(Time.RealTime, AppFacade.gameManager.GameTime(), 0.1);
        AppFacade.luaManager.DoString("KX.AppFacade.instance:LuaSendMessageCommand('onGetServerTime', { 5000 })");
        AppFacade.instance.SendMessageCommand("resetServerTime");
        Assert.Equal(5000, AppFacade.gameManager.GameTime(), 0.1);
    }

    [Fact]
    public void Fog_settings_from_scripts_apply_gradually_over_the_transition_time()
    {
        RenderSettings.Current.Fog = true;
        RenderSettings.Current.FogMode = FogMode.Linear;
        (RenderSettings.Current.FogStart, RenderSettings.Current.FogEnd) = (0, 100);
        // With a transition of one second, the first frame of 0.1 must leave the fog's end between
        // 100 and 300. Ten more frames make 1.1 seconds, so the transition is complete.
        AppFacade.gameManager.fogLerpTime = 1;
        AppFacade.luaManager.DoString("KX.AppFacade.gameManager:UpdateFogSetting({ fogON = true, fogColor = { 1, 0, 0, 1 }, fogMode = 1, startDist = 10, endDist = 300 })");

        GameLoop.RunFrame(0.1);
        Assert.InRange(RenderSettings.Current.FogEnd, 101, 299);
        for (int i = 0; i < 10; i++) GameLoop.RunFrame(0.1);
        Assert.Equal((10, 300), (RenderSettings.Current.FogStart, RenderSettings.Current.FogEnd));
        Assert.Equal(Color.Red, RenderSettings.Current.FogColor);
    }

    [Fact]
    public void Network_changes_are_reported_at_most_once_per_check_interval()
    {
        var heard = new List<string>();
        var thing = new GameObject("listener");
        // The listener stays inactive until its names and list are set, so that it does not start
        // listening without them.
        thing.SetActive(false);
        var listener = thing.AddComponent<Listener>();
        (listener.Names, listener.Heard) = (["REFRASH_INTERNET_STATE"], heard);
        thing.SetActive(true);

        // Picks a state that differs from the present one, as otherwise there would be no change
        // to report on some machines.
        Network.Pretend(Network.Reachability == Reachability.Mobile ? Reachability.None : Reachability.Mobile);
        GameLoop.RunFrame(0.02);
        // This second change comes one frame later, within the same interval, so only the first
        // one may be heard.
        Network.Pretend(Reachability.Local);
        GameLoop.RunFrame(0.02);
        Assert.Equal(["listener REFRASH_INTERNET_STATE"], heard);
    }
}
