namespace Engine.Animation;

/// <summary>
/// Callbacks for entering and leaving a state of a controller. All figures share the object, so it must not store anything about
/// one of them.
/// </summary>
public abstract class StateBehaviour : DataAsset
{
    protected internal virtual void OnEnter(Animator animator, in StateInfo state) { }

    protected internal virtual void OnExit(Animator animator, in StateInfo state) { }
}

/// <summary>The playback progress of a layer's state.</summary>
/// <param name="Length">The duration of one pass in seconds at speed 1.</param>
/// <param name="Turns">The normalized time: the number of passes, fractions included.</param>
public readonly record struct StateInfo(string Name, int Layer, float Length, float Turns)
{
    public int Hash => Name is null ? 0 : Animator.HashOf(Name);
}
