using KX.Core;

namespace KX.Manager;

/// <summary>Owns the interface: its canvases and its panels.</summary>
[Exposed]
public class UIManager : View
{
}
