using KX.Core;

namespace KX.Manager;

/// <summary>Records, sends and plays voice messages.</summary>
[Exposed]
public class ChorvoxManager : View
{
}
