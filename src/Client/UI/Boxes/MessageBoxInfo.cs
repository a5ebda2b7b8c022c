using KX.Core;

namespace KX.Manager;

/// <summary>What a button of a message box does; it is given the box.</summary>
public delegate void UIAction(UIView view);

/// <summary>What a message box says, and what its buttons do.</summary>
[Exposed]
public class MessageBoxInfo
{
    [Exposed] public string title = "";
    [Exposed] public string content = "";

    [Exposed] public bool btnLActive;
    [Exposed] public string? btnLText;

    /// <summary>Without one, the button closes the box.</summary>
    [Exposed] public UIAction? btnLAction;

    [Exposed] public bool btnRActive;
    [Exposed] public string? btnRText;
    [Exposed] public UIAction? btnRAction;

    /// <summary>What Escape does, and a click beside the box.</summary>
    [Exposed] public UIAction? escAction;

    /// <summary>Seconds until a button presses itself; 0 for never.</summary>
    [Exposed] public int autoDelayTimes;

    /// <summary>It is the left one that does.</summary>
    [Exposed] public bool autoDelayLeft;

    [Exposed]
    public MessageBoxInfo()
    {
    }

    [Exposed]
    public static MessageBoxInfo GetMessageInfo(string title, string content, UIAction? escAction = null) =>
        new() { title = title, content = content, escAction = escAction };

    /// <summary>One button, on the right.</summary>
    [Exposed]
    public static MessageBoxInfo GetMessageInfo(string title, string content, string? btnLabel, UIAction? btnAction, UIAction? escAction = null) =>
        new() { title = title, content = content, btnRActive = true, btnRText = btnLabel, btnRAction = btnAction, escAction = escAction };

    [Exposed]
    public static MessageBoxInfo GetMessageInfo(
        string title, string content, string? btnLLabel, UIAction? btnLAction, string? btnRLabel, UIAction? btnRAction, UIAction? escAction = null) =>
        new()
        {
            title = title,
            content = content,
            btnLActive = true,
            btnLText = btnLLabel,
            btnLAction = btnLAction,
            btnRActive = true,
            btnRText = btnRLabel,
            btnRAction = btnRAction,
            escAction = escAction,
        };
}
