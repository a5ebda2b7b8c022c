using KX.Core;

namespace KX.Manager;

/// <summary>Makes the entities that the scripts ask for.</summary>
[Exposed]
public class EntityManager : View
{
}
