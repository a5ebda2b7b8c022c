using KX.Core;

namespace KX.Manager;

/// <summary>Makes and removes the loot that lies in the world.</summary>
[Exposed]
public class DropItemManager : View
{
}
