using KX.Core;

namespace KX.Manager;

/// <summary>Keeps what the whole game asks for in every frame: the device, the clock of the server, the frame rate, the fog.</summary>
[Exposed]
public class GameManager : View
{
}
