using KX.Core;

namespace KX.Manager;

/// <summary>The action of a message box button, or of the Escape key. Gets the box, which stays open until the action closes it.</summary>
public delegate void UIAction(UIView view);

/// <summary>The content of a message box: title, text, buttons and their actions.</summary>
[Exposed]
public class MessageBoxInfo
{
    [Exposed] public string title = "";
    [Exposed] public string content = "";

    [Exposed] public bool btnLActive;
    [Exposed] public string? btnLText;

    /// <summary>The action of the left button. It has to close the box itself; null only closes the box.</summary>
    [Exposed] public UIAction? btnLAction;

    [Exposed] public bool btnRActive;
    [Exposed] public string? btnRText;

    /// <summary>The action of the right button. It has to close the box itself; null only closes the box.</summary>
    [Exposed] public UIAction? btnRAction;

    /// <summary>The action of the Escape key and of a click beside the box; null ignores both.</summary>
    [Exposed] public UIAction? escAction;

    /// <summary>Seconds until the button that <see cref="autoDelayLeft"/> selects is triggered automatically; 0 for never.</summary>
    [Exposed] public int autoDelayTimes;

    /// <summary>Whether the left button is triggered automatically, instead of the right one.</summary>
    [Exposed] public bool autoDelayLeft;

    [Exposed]
    public MessageBoxInfo()
    {
    }

    [Exposed]
    public static MessageBoxInfo GetMessageInfo(string title, string content, UIAction? escAction = null) =>
        new() { title = title, content = content, escAction = escAction };

    /// <summary>Returns the content of a box with one button, on the right. Without a label, the button shows the default text.</summary>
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
