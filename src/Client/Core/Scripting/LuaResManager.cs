using KX.Core;

namespace KX.Manager;

/// <summary>Knows whether the scripts are there to be called.</summary>
[Exposed]
public class LuaResManager : View
{
    public static bool initialized { get; private set; }
}
