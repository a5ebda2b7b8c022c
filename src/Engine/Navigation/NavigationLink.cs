namespace Engine.Navigation;

/// <summary>A way between two places that the ground doesn't offer: a jump, a ladder, a ferry.</summary>
public sealed class NavigationLink : Behaviour
{
    /// <summary>Seen from this object, as the end is.</summary>
    [Stored] public Vector3 Start { get; set; }

    [Stored] public Vector3 End { get; set; } = Vector3.UnitZ;

    [Stored] public bool IsTwoWay { get; set; } = true;

    internal (Vector3 Start, Vector3 End) Ends => (Transform.TransformPoint(Start), Transform.TransformPoint(End));

    protected internal override void OnEnable() => NavigationWorld.Add(this);

    protected internal override void OnDisable() => NavigationWorld.Remove(this);
}
