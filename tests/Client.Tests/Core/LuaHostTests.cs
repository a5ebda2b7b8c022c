/*
 * Runs small Lua scripts in a temporary game and checks how the client and its scripts call each
 * other. LuaResManager.SignLuaScriptAsInited marks the scripts as ready, which runs main; a
 * main.lua must therefore be written before it. From then on CallLua and messages reach the
 * scripts, until the Lua state closes.
 */
using Engine.UI.Controls;
using KX;
using KX.Core;
using KX.Manager;

namespace Client.Tests.Core;

public sealed class LuaHostTests : IDisposable
{
    private readonly TemporaryGame game = new();

    public LuaHostTests()
    {
        game.Add<LuaResManager>();
        game.Add<LuaManager>();
    }

    public void Dispose() => game.Dispose();

    [Fact]
    public void Scripts_receive_calls_and_messages_only_after_their_main_function_has_run()
    {
        game.Write("STAB/lua/main.lua", """
            kx = { heard = {} }
            function kx.onMessageOld(name, body) kx.heard[#kx.heard + 1] = name .. " " .. body end
            function kx.onMessageNew(name, pointer, size, id) kx.heard[#kx.heard + 1] = name .. " " .. size .. " " .. id end
            function kx.twice(a, b) return a * 2, b end
            function main()
              starts = (starts or 0) + 1
              KX.AppFacade.instance:RegisterLuaCommand({ "greet", "packet" })
              KX.AppFacade.instance:SendMessageCommand("greet", "too early")
            end
            """);
        // Before the scripts are ready, a call runs nothing and gives the default value of its
        // result type.
        Assert.Equal(0, AppFacade.instance.CallLua<int, int>("kx.twice", 4));

        LuaResManager.SignLuaScriptAsInited();
        // Neither the second signal nor InitStart may run main again, so starts stays 1.
        LuaResManager.SignLuaScriptAsInited();
        AppFacade.luaManager.InitStart();
        Assert.Equal([1L], AppFacade.luaManager.DoString("return starts"));
        Assert.Equal(8, AppFacade.instance.CallLua<int, int>("kx.twice", 4));
        // Without result types, all results come back as an array, with Lua integers as long.
        Assert.Equal([8L, "x"], AppFacade.luaManager.CallFunction("kx.twice", new object[] { 4, "x" }));

        AppFacade.instance.SendMessageCommand("greet", "hello");
        // The scripts hear neither this message nor the one main sent itself: only "hello" and the
        // packet are in the list below.
        AppFacade.instance.LuaSendMessageCommand("greet", "echo");
        // The numbers are pointer, size and id. They go to onMessageNew, which notes only size 12
        // and id 7.
        AppFacade.instance.SendMessageCommand("packet", 0, 12, 7);
        Assert.Equal(["greet hello|packet 12 7"], AppFacade.luaManager.DoString("return table.concat(kx.heard, '|')"));

        AppFacade.luaManager.Close();
        Assert.Equal(0, AppFacade.instance.CallLua<int, int>("kx.twice", 4));
    }

    [Fact]
    public void References_of_scripts_to_destroyed_objects_are_released_over_several_frames()
    {
        LuaResManager.SignLuaScriptAsInited();
        // The table held keeps a strong reference to each object, so garbage collection alone
        // could not release them.
        AppFacade.luaManager.DoString("held = {} function hold(thing) held[#held + 1] = thing end");
        var things = Enumerable.Range(0, 150).Select(_ => new GameObject()).ToList();
        foreach (var thing in things) AppFacade.instance.CallLua("hold", thing);
        foreach (var thing in things) EngineObject.DestroyNow(thing);

        var held = AppFacade.luaManager.Objects;
        int HeldThings() => held.Held.Keys.Count(one => one is GameObject);
        Assert.Equal(150, HeldThings());
        // After 7 frames some of the 150 references must be gone but not all, and after 14 frames
        // none may be left. That takes nearly 11 releases per frame on average.
        for (int i = 0; i < 7; i++) GameLoop.RunFrame(0.02);
        Assert.InRange(HeldThings(), 1, 149);
        for (int i = 0; i < 7; i++) GameLoop.RunFrame(0.02);
        Assert.Equal(0, HeldThings());
    }

    [Fact]
    public void Scripts_are_called_when_a_panel_is_created_shown_hidden_and_destroyed()
    {
        // Each callback drops the view and notes its name with the first further argument, if
        // there is one. HideUI(true) thus becomes "hidetrue".
        game.Write("STAB/lua/main.lua", """
            local seen = {}
            local function note(name, answer)
              return function(view, ...) seen[#seen + 1] = name .. tostring(... or "") return answer end
            end
            kx = { UIAdapter = { onCreate = note("create"), onShow = note("show"), onHide = note("hide"), onEscape = note("escape", true), onDestroy = note("destroy") } }
            function kx.seen() return table.concat(seen, " ") end
            function main() end
            """);
        var panel = new GameObject("bag").AddComponent<LuaUIView>();
        // A panel can be shown before the scripts are ready. It gets its full scale, but no
        // callback is noted.
        panel.Show();
        Assert.Equal(Vector3.One, panel.Transform.LocalScale);

        LuaResManager.SignLuaScriptAsInited();
        panel.OnCreate();
        panel.Show();
        panel.OnEscape();
        panel.HideUI(true);
        panel.OnDestroyUI(true);
        Assert.Equal("create show escape hidetrue destroytrue", AppFacade.instance.CallLua<string>("kx.seen"));
    }

    [Fact]
    public void Destroying_a_panel_removes_the_callbacks_of_its_buttons()
    {
        var panel = new GameObject("bag").AddComponent<LuaUIView>();
        var button = new GameObject("close").AddComponent<UIButton>();
        button.Transform.SetParent(panel.Transform);
        // The inactive button shows that the cleanup also reaches children that are not active.
        button.GameObject.SetActive(false);
        button.actionClick = button.actionLongPress = () => { };
        panel.OnDestroyUI(true);
        Assert.Null(button.actionClick);
        Assert.Null(button.actionLongPress);
    }
}
