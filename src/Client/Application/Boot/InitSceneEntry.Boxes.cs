using KX.Core;
using KX.Manager;
using KX.Utility;

namespace KX.SceneEntry;

// Message boxes for the start and the updaters, before the interface can open panels.
public partial class InitSceneEntry
{
    /// <summary>Whoever pressed the right button within these seconds is not asked again.</summary>
    private const double WaitTime = 2;

    private static MessageBox? msgObject;
    private static double showWaitMessageBoxTime;

    /// <summary>Tells the player why the game ends.</summary>
    public static void ShowQuitMessageBox(string title, string content) =>
        MessageBox.Open(MessageBoxInfo.GetMessageInfo(title, content, Texts.Confirm, static _ => Application.Quit()));

    /// <summary>Tells the player that the game has to start anew, with new code.</summary>
    public static void ShowUpDllMessageBox(string title, string content) => RemendoManager.AskForRestart(title, content);

    public static void ShowMessageBox(string title, string content, string left, Action onLeft, string right, Action onRight)
    {
        if (showWaitMessageBoxTime != 0 && Time.RealTime - showWaitMessageBoxTime < WaitTime)
        {
            onRight();
            return;
        }

        var info = MessageBoxInfo.GetMessageInfo(
            title, content,
            left, _ =>
            {
                CloseBox();
                onLeft();
            },
            right, _ =>
            {
                showWaitMessageBoxTime = Time.RealTime;
                onRight();
                CloseBox();
            });
        if (msgObject) msgObject.SetMessageBoxInfo(info);
        else msgObject = MessageBox.Open(info);
    }

    /// <summary>Forgets the box at once: it lives to the end of the frame, and the answer may lead to the next question.</summary>
    private static void CloseBox()
    {
        EngineObject.Destroy(msgObject.OrNull()?.GameObject);
        msgObject = null;
    }
}
