/*
 * Drives the debug window with simulated keys and checks when it is visible, when it is open and
 * what input the game still gets. The constructor starts the Lua host, and a TestWindow supplies
 * the graphics context needed for drawing. Channel 9999 shows the tool from the start, while on
 * channel 1 the game has to show it first. Input takes effect only when a frame runs, so the tests
 * strike keys through Strike.
 */
using Engine.Gui;
using Engine.Input;
using Engine.UI.Events;
using KX;
using KX.Core;
using KX.DevTools;
using KX.Manager;

namespace Client.Tests.DevTools;

public sealed class DebugToolTests : IDisposable
{
    private readonly TemporaryGame game = new();
    private readonly TestWindow window = new();

    public DebugToolTests()
    {
        game.Add<LuaResManager>();
        game.Add<LuaManager>();
        LuaResManager.SignLuaScriptAsInited();
    }

    public void Dispose()
    {
        // Without this, a key still held, such as W, would carry over into the next test.
        InputFeed.Reset();
        window.Dispose();
        game.Dispose();
    }

    [Fact]
    public void Debug_window_blocks_the_keyboard_and_pointer_input_of_the_game_until_it_is_hidden()
    {
        var events = new GameObject("events").AddComponent<EventSystem>();
        ClientBuild.ChannelId = 9999;
        DebugTool.Start();
        Assert.True(DebugTool.visible);
        Strike(Key.F12);
        // Opening the window disables the event system, which stops pointer input to the interface
        // of the game.
        Assert.Equal((true, false), (DebugTool.isOpen, events.Enabled));

        InputFeed.Press(Key.W);
        GameLoop.RunFrame(0.02);
        // W is down, but the open window hides it from the game. Once the window is gone the key
        // counts as held without being pressed again.
        Assert.False(Keyboard.IsHeld(Key.W));

        // When the game hides the open window, it gets its input back.
        DeveloperTools.Show(false);
        Assert.Equal((false, true, true), (DebugTool.visible, events.Enabled, Keyboard.IsHeld(Key.W)));
        DeveloperTools.Show(true);
        DebugTool.instance.GameObject.SetActive(false);
        Assert.Equal((true, true), (events.Enabled, Keyboard.IsHeld(Key.W)));
    }

    [Fact]
    public void Debug_window_runs_entered_lua_code()
    {
        ClientBuild.ChannelId = 9999;
        DebugTool.Start();
        Strike(Key.F12);
        Strike(Key.Return);
        InputFeed.Type("answer = 42");
        // This Return runs the typed line. It sets a global, which a separate script can then
        // read.
        Strike(Key.Return);
        Assert.Equal([42L], AppFacade.luaManager.DoString("return answer"));
    }

    [Fact]
    public void Debug_window_is_hidden_from_players_until_the_game_shows_it()
    {
        ClientBuild.ChannelId = 1;
        DebugTool.Start();
        Strike(Key.F12);
        // F12 has no effect here, and no object of the tool is found.
        Assert.Equal((false, null), (DebugTool.visible, GameObject.Find("DebugTool")));
        DeveloperTools.Show(true);
        // Showing the tool does not open its window.
        Assert.Equal((true, false), (DebugTool.visible, DebugTool.isOpen));
    }

    [Fact]
    public void Every_debug_panel_is_drawn_without_errors()
    {
        string failures = "";
        var shown = new GameObject("panels").AddComponent<ShownPanel>();
        // Errors while drawing are only noticed through the log, so each is noted with the name of
        // the panel shown at that time.
        Log.Written += Hear;
        foreach (var panel in Leaves(PanelTree.Create(new DebugConsolePanel())))
        {
            shown.Panel = panel;
            GameLoop.RunFrame(0.02);
        }

        // The event is static and would keep the handler after the test. It is removed before the
        // assertion, which may throw.
        Log.Written -= Hear;
        Assert.Equal("", failures);

        void Hear(LogEntry entry)
        {
            if (entry.Level is LogLevel.Error or LogLevel.Exception) failures += $"{shown.Panel?.panelName}: {entry.Message}\n";
        }

        // Groups are replaced by their panels at any depth, so only panels that draw something
        // themselves remain.
        static IEnumerable<DebugPanel> Leaves(DebugPanel panel) => panel is DebugPanelGroup group ? group.panels.SelectMany(Leaves) : [panel];
    }

    private sealed class ShownPanel : Behaviour
    {
        public DebugPanel? Panel { get; set; }

        /// <summary>
        /// Panel is null until the test sets the first one, and the window then stays empty.
        /// </summary>
        protected internal override void OnGui() => Immediate.Window(0, new Rect(0, 0, 1000, 700), _ => Panel?.OnGUI(), "Panel");
    }

    /// <summary>
    /// The key is pressed and released before the first frame, so it is no longer held when the
    /// test goes on.
    /// </summary>
    private static void Strike(Key key)
    {
        InputFeed.Press(key);
        InputFeed.Release(key);
        GameLoop.RunFrame(0.02);
        GameLoop.RunFrame(0.02);
    }
}
