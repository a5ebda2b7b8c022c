using KX.Core;

namespace KX.Network;

/// <summary>The one link to the game server.</summary>
[Exposed]
public class NetworkManager : View
{
}
