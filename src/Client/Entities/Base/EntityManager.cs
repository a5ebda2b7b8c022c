using KX.Core;

namespace KX.Manager;

/// <summary>Will make the entities that the scripts ask for.</summary>
[Exposed]
public class EntityManager : View
{
}
