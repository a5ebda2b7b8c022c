namespace Engine.Animation;

/// <summary>Code that a state of a controller runs when a figure enters or leaves it. All figures share it, so it keeps nothing about one.</summary>
public abstract class StateBehaviour : DataAsset
{
    protected internal virtual void OnEnter(Animator animator, in StateInfo state) { }

    protected internal virtual void OnExit(Animator animator, in StateInfo state) { }
}

/// <summary>How far a layer is with a state.</summary>
/// <param name="Length">How many seconds the movement takes once, at its own speed.</param>
/// <param name="Turns">How often it has played; a share of once counts too.</param>
public readonly record struct StateInfo(string Name, int Layer, float Length, float Turns)
{
    public int Hash => Name is null ? 0 : Animator.HashOf(Name);
}
