using System.Collections;

namespace Engine.Loop;

/// <summary>
/// An enumerator with something to release when its routine is stopped or fails, like a Lua coroutine or a temporary change to the game.
/// </summary>
public interface IReleasableRoutine : IEnumerator
{
    /// <summary>Called when the routine is stopped or fails. Releases its resources, and global references that would keep it in memory.</summary>
    void Release(Routine routine);

    /// <summary>
    /// Called when the stopped routine is resumed, to acquire again what was released.
    /// </summary>
    void Wake()
    {
    }
}
