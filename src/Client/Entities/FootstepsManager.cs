using KX.Core;

namespace KX.Manager;

/// <summary>Knows what the ground is made of, and how steps sound on it.</summary>
[Exposed]
public class FootstepsManager : View
{
}
