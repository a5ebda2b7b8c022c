using System.Collections;

namespace Engine.Loop;

/// <summary>
/// The enumerator of a routine that holds something outside of the garbage collector's control, like a Lua coroutine. It releases that while
/// the routine is stopped, and after a failure.
/// </summary>
public interface IReleasableRoutine : IEnumerator
{
    /// <summary>
    /// Called when the routine is stopped or has failed. State that a resume needs may stay, but must not keep the routine itself alive.
    /// </summary>
    void Release(Routine routine);

    /// <summary>
    /// Called when the stopped routine is resumed: holds again what was released, since the routine now runs without being referenced
    /// elsewhere.
    /// </summary>
    void Wake()
    {
    }
}
