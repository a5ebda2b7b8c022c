using KX.Core;

namespace KX.Manager;

/// <summary>Will tell the scripts who enters and leaves their areas of the map.</summary>
[Exposed]
public class AreaManager : View
{
}
