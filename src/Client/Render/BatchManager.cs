using KX.Core;

namespace KX.Manager;

/// <summary>Combines the still parts of a scene.</summary>
[Exposed]
public class BatchManager : View
{
    /// <summary>Told of every scene that comes beside others. It does nothing: a hot fix may give it a body.</summary>
    [Exposed]
    public void StartBatch(Scene scene)
    {
    }
}
