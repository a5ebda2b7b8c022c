using KX.Core;

namespace KX.Manager;

/// <summary>Swaps and times the materials of models.</summary>
[Exposed]
public class RenderManager : View
{
}
