using KX.Core;

namespace KX.Manager;

/// <summary>Hosts the scripts.</summary>
[Exposed]
public class LuaManager : View
{
}
