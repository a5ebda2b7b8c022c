using KX.Core;

namespace KX.Manager;

/// <summary>Asks the scripts to save unread chat messages when the game is paused or resumed: a paused game may end without notice.</summary>
public sealed class ChatManager : Behaviour
{
    protected override void OnAppPause(bool paused) => Facade.instance?.SendMessageCommand("SAVE_UNREADMSG");
}
