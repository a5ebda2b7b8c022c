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
    [Exposed] public UIAction? btnLAction;

    [Exposed] public bool btnRActive;
    [Exposed] public string? btnRText;
    [Exposed] public UIAction? btnRAction;

    /// <summary>One button, on the right.</summary>
    public static MessageBoxInfo GetMessageInfo(string title, string content, string btnLabel, UIAction btnAction) =>
        new() { title = title, content = content, btnRActive = true, btnRText = btnLabel, btnRAction = btnAction };

    public static MessageBoxInfo GetMessageInfo(string title, string content, string btnLLabel, UIAction btnLAction, string btnRLabel, UIAction btnRAction) =>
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
        };
}
