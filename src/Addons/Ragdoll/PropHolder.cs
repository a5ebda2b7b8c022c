namespace Addons.Ragdoll;

/// <summary>Lets its object, such as a hand bone, hold a prop, which becomes a child of that object.</summary>
public sealed class PropHolder : Behaviour
{
    private Prop? held;

    /// <summary>The held prop; null if there is none. Setting it releases the previous prop, which then falls.</summary>
    [Stored]
    public Prop? CurrentProp
    {
        get => held.OrNull();
        set
        {
            if (ReferenceEquals(held, value)) return;
            held.OrNull()?.LetGo();
            held = value;
            if (GameObject is { Scene: not null }) value.OrNull()?.Hold(Transform);
        }
    }

    /// <summary>Attaches a prop at the local position and rotation that it had when first held. Releases another held prop.</summary>
    public void Reset(Prop prop)
    {
        if (!ReferenceEquals(held, prop)) held.OrNull()?.LetGo();
        held = prop;
        prop.Hold(Transform);
    }

    protected override void OnAdded() => held.OrNull()?.Hold(Transform);
}
