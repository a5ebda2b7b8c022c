using System.Collections;

namespace KX.Utility;

/// <summary>Runs routines and delayed calls for code that has no component of its own.</summary>
/// <remarks>They are cancelled when the scene in which they were started ends.</remarks>
public sealed class UICoroutineManager : MonoSingleton<UICoroutineManager>
{
    /// <summary>Starts a routine, unless the manager's game object is inactive.</summary>
    public void RunCoroutine(IEnumerator routine)
    {
        if (GameObject && GameObject.ActiveSelf) StartRoutine(routine);
    }

    /// <summary>Destroys an object after a delay in seconds of game time, in a later frame at the earliest.</summary>
    public void DelayDestroy(GameObject go, float delay) => DelayRun(() => Destroy(go), delay);

    /// <summary>Calls an action after a delay in seconds of game time, in a later frame at the earliest.</summary>
    public void DelayRun(Action action, float delay)
    {
        ArgumentNullException.ThrowIfNull(action);
        StartRoutine(Wait());

        IEnumerator Wait()
        {
            yield return new WaitSeconds(delay);
            action();
        }
    }
}
