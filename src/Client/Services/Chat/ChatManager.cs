using KX.Core;

namespace KX.Manager;

/// <summary>Asks the scripts to save unread chat messages when the game is paused, since it may end then, and when it is resumed.</summary>
public sealed class ChatManager : Behaviour
{
    protected override void OnAppPause(bool paused) => Facade.instance?.SendMessageCommand("SAVE_UNREADMSG");
}
