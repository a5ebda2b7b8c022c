using KX.Core;

namespace KX.Manager;

/// <summary>Will make and remove the loot that lies in the world.</summary>
[Exposed]
public class DropItemManager : View
{
}
