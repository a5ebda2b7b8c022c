using System.Collections;

namespace Engine.Loop;

/// <summary>
/// An enumerator with something to release when its routine is stopped or fails, like a Lua coroutine or a temporary change to the game.
/// </summary>
public interface IReleasableRoutine : IEnumerator
{
    /// <summary>Releases the resources of a stopped or failed routine, also global references to it, which would keep it in memory.</summary>
    void Release(Routine routine);

    /// <summary>
    /// Called when the stopped routine is resumed, to acquire again what was released.
    /// </summary>
    void Wake()
    {
    }
}
