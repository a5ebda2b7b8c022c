using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Tells the player that the game has to start anew, with new code.</summary>
public static class RestartBox
{
    public static void Open(string title, string content) =>
        MessageBox.Open(MessageBoxInfo.GetMessageInfo(title, content, Texts.Confirm, static _ => DeviceInfo.RestartApp()));
}
