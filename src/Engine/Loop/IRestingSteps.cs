using System.Collections;

namespace Engine.Loop;

/// <summary>Steps that hold what the collector can't see through, and want to let go of it while their routine is stopped, or when another step has failed.</summary>
public interface IRestingSteps : IEnumerator
{
    /// <summary>From now on only somebody who holds the routine can make them go on.</summary>
    void Rest(Routine routine);
}
