/*
 * Draws a True/False button for each optional value of the minimized window, and stores a changed
 * choice in the settings of DebugTool.
 */
using Engine.Gui;

namespace KX.DevTools;

/// <summary>Switches for the values that the minimized window shows.</summary>
public sealed class DebugSettingPanel : DebugScrollPanel
{
    protected override void DrawContent()
    {
        var tool = DebugTool.instance;
        Immediate.Label("<b>Minimize</b>");
        using var box = Immediate.Box();
        Draw("ShowFPS", tool.showFPS);
        Draw("ShowMono", tool.showMono);
        Draw("ShowNative", tool.showNative);
        Draw("ShowLua", tool.showLua);
    }

    private static void Draw(string title, PlayerPrefsBool line)
    {
        bool isShown = DrawToggle(title, line);
        // Drawing repeats in each visible frame, so the setting is written only after a click.
        if (isShown != line) line.Set(isShown);
    }
}
