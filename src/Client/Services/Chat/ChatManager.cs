using KX.Core;

namespace KX.Manager;

/// <summary>Has the scripts keep what the player has not read yet, whenever the game may be about to end.</summary>
public sealed class ChatManager : Behaviour
{
    protected override void OnAppPause(bool paused) => Facade.instance?.SendMessageCommand("SAVE_UNREADMSG");
}
