namespace Engine.Navigation;

/// <summary>An off-mesh link: connects two points that the ground doesn't, as a jump, a ladder or a ferry does.</summary>
/// <remarks>A link that is moved or changed while it is enabled takes effect with the next change of the mesh.</remarks>
public sealed class NavigationLink : Behaviour
{
    /// <summary>The start of the link, in local space like <see cref="End"/>.</summary>
    [Stored] public Vector3 Start { get; set; }

    [Stored] public Vector3 End { get; set; } = Vector3.UnitZ;

    [Stored] public bool IsTwoWay { get; set; } = true;

    internal (Vector3 Start, Vector3 End) Ends => (Transform.TransformPoint(Start), Transform.TransformPoint(End));

    protected internal override void OnEnable() => NavigationWorld.Add(this);

    protected internal override void OnDisable() => NavigationWorld.Remove(this);
}
