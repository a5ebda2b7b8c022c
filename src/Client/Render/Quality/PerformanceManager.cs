using KX.Core;

namespace KX.Manager;

/// <summary>Watches the frame rate for the scripts.</summary>
[Exposed]
public class PerformanceManager : View
{
}
