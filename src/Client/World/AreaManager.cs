using KX.Core;

namespace KX.Manager;

/// <summary>Tells the scripts who enters and leaves their areas of the map.</summary>
[Exposed]
public class AreaManager : View
{
}
