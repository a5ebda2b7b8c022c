namespace Addons.Ragdoll;

/// <summary>A hand, or any other place that holds a prop.</summary>
public sealed class PropHolder : Behaviour
{
    private Prop? held;

    /// <summary>What is held now. Null lets go of it.</summary>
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

    /// <summary>Puts a prop back into the hand as it was held at first, wherever it is now.</summary>
    public void Reset(Prop prop)
    {
        held = prop;
        prop.Hold(Transform);
    }

    protected override void OnAdded() => held.OrNull()?.Hold(Transform);
}
