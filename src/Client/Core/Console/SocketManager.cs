using KX.Core;

namespace KX.Manager;

/// <summary>Lets a developer's console talk to the scripts.</summary>
[Exposed]
public class SocketManager : View
{
}
