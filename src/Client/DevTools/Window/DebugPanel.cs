using Engine.Gui;
using KX.Utility;

namespace KX.DevTools;

/// <summary>A page of the developers' window.</summary>
public abstract class DebugPanel
{
    protected const float TITLE_WIDTH = 240;
    protected const float BUTTON_WIDTH = 100;

    /// <summary>Where reports are written.</summary>
    public static string debugDir
    {
        get
        {
            string folder = $"{Folders.Lasting}/DebugTool/";
            DirectoryEx.CreateDirectory(folder);
            return folder;
        }
    }

    /// <summary>What its tab says.</summary>
    public string panelName { get; internal set; } = "";

    /// <summary>The window is there, though perhaps small.</summary>
    public virtual void OnEnable()
    {
    }

    public virtual void OnDisable()
    {
    }

    /// <summary>The panel comes into view.</summary>
    public virtual void OnEnter()
    {
    }

    public virtual void OnLeave()
    {
    }

    /// <summary>Draws the panel, in every frame in which it is in view.</summary>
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

    /// <summary>A slider for a whole number. What is typed beside it may also lie outside its range.</summary>
    protected static int IntSlider(string title, int value, int minValue, int maxValue)
    {
        using var row = Immediate.Row();
        Immediate.Label(title, TITLE_WIDTH);
        int slid = (int)MathF.Round(Immediate.Slider(value, minValue, maxValue));
        return Immediate.NumberField(slid, BUTTON_WIDTH);
    }
}

/// <summary>A page that may be longer than the window.</summary>
public abstract class DebugScrollPanel : DebugPanel
{
    private Vector2 scrollPosition;

    public override void OnGUI()
    {
        using (Immediate.Scroll(ref scrollPosition)) DrawContent();
    }

    protected abstract void DrawContent();
}
