using KX.Core;

namespace KX.Manager;

/// <summary>Swaps and times the materials of models.</summary>
[Exposed]
public class RenderManager : View
{
    /// <summary>Called once, when the resources are up to date.</summary>
    public void Init()
    {
    }

    /// <summary>Forgets the materials that were made for the models of the last level.</summary>
    [Exposed]
    public void Clear()
    {
    }
}
