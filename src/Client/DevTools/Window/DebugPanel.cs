using Engine.Gui;
using KX.Utility;

namespace KX.DevTools;

/// <summary>A panel of the developers' window.</summary>
public abstract class DebugPanel
{
    protected const float TITLE_WIDTH = 240;
    protected const float BUTTON_WIDTH = 100;

    /// <summary>The path of the folder for reports, with a slash at the end. Creates the folder if it doesn't exist.</summary>
    public static string debugDir
    {
        get
        {
            string folder = $"{Folders.Lasting}/DebugTool/";
            DirectoryEx.CreateDirectory(folder);
            return folder;
        }
    }

    /// <summary>The text on its tab.</summary>
    public string panelName { get; internal set; } = "";

    /// <summary>Called when the developers' window is shown, even if minimized, and whether or not this panel is selected.</summary>
    public virtual void OnEnable()
    {
    }

    public virtual void OnDisable()
    {
    }

    /// <summary>Called when the panel becomes visible: its tab is selected, and the window open.</summary>
    public virtual void OnEnter()
    {
    }

    public virtual void OnLeave()
    {
    }

    /// <summary>Draws the panel. Called in each frame in which it is visible.</summary>
    public virtual void OnGUI()
    {
    }

    // ---- Rows ------------------------------------------------------------------------------------------------

    protected static void DrawItem(string title, string content, float titleWidth = TITLE_WIDTH)
    {
        using var row = Immediate.Row();
        Immediate.Label(title, titleWidth);
        Immediate.Label(content, Immediate.Fill);
    }

    /// <summary>Draws a row with a title, a value and a button.</summary>
    /// <returns>Whether the button was pressed.</returns>
    protected static bool DrawItemButton(string title, string content, string button, float titleWidth = TITLE_WIDTH, float buttonWidth = BUTTON_WIDTH)
    {
        using var row = Immediate.Row();
        Immediate.Label(title, titleWidth);
        Immediate.Label(content, Immediate.Fill);
        return Immediate.Button(button, buttonWidth);
    }

    protected static bool DrawToggle(string title, bool value)
    {
        using var row = Immediate.Row();
        Immediate.Label(title, TITLE_WIDTH);
        return Immediate.Button(value ? "True" : "False", BUTTON_WIDTH) ? !value : value;
    }

    /// <summary>Draws a slider for an integer, and returns the new value. The input field beside it also accepts values outside the range.</summary>
    protected static int IntSlider(string title, int value, int minValue, int maxValue)
    {
        using var row = Immediate.Row();
        Immediate.Label(title, TITLE_WIDTH);
        int slid = (int)MathF.Round(Immediate.Slider(value, minValue, maxValue));
        return Immediate.NumberField(slid, BUTTON_WIDTH);
    }
}

/// <summary>A panel with a scroll view, for content that may be longer than the window.</summary>
public abstract class DebugScrollPanel : DebugPanel
{
    private Vector2 scrollPosition;

    public override void OnGUI()
    {
        using (Immediate.Scroll(ref scrollPosition)) DrawContent();
    }

    protected abstract void DrawContent();
}
