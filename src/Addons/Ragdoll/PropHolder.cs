namespace Addons.Ragdoll;

/// <summary>Attaches a prop to a hand or another bone.</summary>
public sealed class PropHolder : Behaviour
{
    private Prop? held;

    /// <summary>The prop that is held. Null releases it.</summary>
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

    /// <summary>Attaches a prop again, wherever it is now, in the pose in which it was held first.</summary>
    public void Reset(Prop prop)
    {
        held = prop;
        prop.Hold(Transform);
    }

    protected override void OnAdded() => held.OrNull()?.Hold(Transform);
}
