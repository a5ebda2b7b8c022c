using KX.Core;
using KX.Manager;
using KX.Utility;

namespace KX.SceneEntry;

// Message boxes for the boot and the updaters, before the interface can open panels.
public partial class InitSceneEntry
{
    /// <summary>The seconds after a click on the right button in which <see cref="ShowMessageBox"/> calls onRight without showing a box.</summary>
    private const double RepeatTime = 2;

    private static MessageBox? msgObject;
    private static double showWaitMessageBoxTime;

    /// <summary>Shows why the game quits, and quits it after the confirmation.</summary>
    public static void ShowQuitMessageBox(string title, string content) =>
        MessageBox.Open(MessageBoxInfo.GetMessageInfo(title, content, Texts.Confirm, _ => Application.Quit($"the player confirmed the message \"{title}\"")));

    /// <summary>Tells the player that the game must restart to run new code, and restarts it when the player confirms.</summary>
    public static void ShowUpDllMessageBox(string title, string content) => RemendoManager.AskForRestart(title, content);

    public static void ShowMessageBox(string title, string content, string left, Action onLeft, string right, Action onRight)
    {
        if (showWaitMessageBoxTime != 0 && Time.RealTime - showWaitMessageBoxTime < RepeatTime)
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

    /// <summary>Closes the open message box. Clears the reference at once, so that a new one can be opened in the same frame.</summary>
    private static void CloseBox()
    {
        EngineObject.Destroy(msgObject.OrNull()?.GameObject);
        msgObject = null;
    }
}
