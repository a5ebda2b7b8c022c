using KX.Const;
using KX.Core;

namespace KX.Manager;

// The part of the interface facade that opens message boxes. Implemented in the folder Boxes.
public partial class UIManager
{
    private const string MessageBoxLayer = "Common";

    /// <summary>Opens a message box in one of the next frames. It is independent of the panel stack, and several may be open.</summary>
    [Exposed] public void ShowMessageBox(MessageBoxInfo info) => ShowMessageBox(info, null);

    [Exposed]
    public void ShowMessageBox(string title, string content, string btnLabel, UIAction? btnAction, UIAction? escAction) =>
        ShowMessageBox(MessageBoxInfo.GetMessageInfo(title, content, btnLabel, btnAction, escAction));

    [Exposed]
    public void ShowMessageBox(string title, string content, string btnLLabel, UIAction? btnLAction, string btnRLabel, UIAction? btnRAction, UIAction? escAction) =>
        ShowMessageBox(MessageBoxInfo.GetMessageInfo(title, content, btnLLabel, btnLAction, btnRLabel, btnRAction, escAction));

    /// <summary>
    /// Opens a message box with one button. The request completes when the button is pressed, when the box is closed in another way, or when it
    /// can't be shown.
    /// </summary>
    [Exposed]
    public MessageBoxRequest WaitMessageBox(string title, string content, string btnLabel)
    {
        var request = new MessageBoxRequest();
        ShowMessageBox(request.CreateInfo(title, content, btnLabel, Close), request.Resume);
        return request;
    }

    /// <summary>
    /// Opens a message box with a left and a right button. The request completes with the button that was pressed, or without one when the box
    /// is closed in another way or can't be shown.
    /// </summary>
    [Exposed]
    public MessageBoxRequest WaitMessageBox(string title, string content, string btnLLabel, string btnRLabel)
    {
        var request = new MessageBoxRequest();
        ShowMessageBox(request.CreateInfo(title, content, btnLLabel, btnRLabel, Close), request.Resume);
        return request;
    }

    private void Close(UIView box) => CloseUIPanel(box, false);

    /// <summary>Opens a message box in one of the next frames.</summary>
    /// <param name="ended">Called when the box can't be shown or is destroyed, so that no routine waits for its answer any more.</param>
    private void ShowMessageBox(MessageBoxInfo info, Action? ended) => OpenPanel(
        new UIInfo(
            MessageBox.PanelName,
            (view, openType, layer) =>
            {
                var box = (MessageBox)view;
                box.Destroyed = ended;
                box.SetMessageBoxInfo(info);
                OpenFixedPanel_AfterOpen(view, openType, layer);
            },
            GameConst.UI_OPEN_DONOTHING, MessageBoxLayer, ended),
        GameConst.UI_LOAD_ASYNC);
}
