using System.Collections;

namespace Engine.Loop;

/// <summary>
/// The enumerator of a routine that references objects unknown to the garbage collector, and can release them while the routine is
/// stopped or after a failure.
/// </summary>
public interface IReleasableRoutine : IEnumerator
{
    /// <summary>
    /// Called when the routine is stopped or has failed: replaces strong references by ones that last only as long as the routine
    /// is referenced elsewhere.
    /// </summary>
    void Release(Routine routine);

    /// <summary>
    /// Called when the stopped routine is resumed: restores the strong references, since it now runs without being referenced
    /// elsewhere.
    /// </summary>
    void Wake()
    {
    }
}
