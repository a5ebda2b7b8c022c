using System.Collections;

namespace Engine.Loop;

/// <summary>
/// The enumerator of a routine that references objects unknown to the garbage collector, and can release them while the routine is
/// stopped or after a failure.
/// </summary>
public interface IRestingSteps : IEnumerator
{
    /// <summary>Releases the strong reference to the routine. Whoever still holds the routine can resume it.</summary>
    void Rest(Routine routine);

    /// <summary>The stopped routine has been resumed: from now on it runs on by itself, whoever holds it.</summary>
    void Wake()
    {
    }
}
