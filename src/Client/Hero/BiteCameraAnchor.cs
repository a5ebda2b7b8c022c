namespace KX.Entites;

/// <summary>
/// The point that the camera follows while a creature holds the hero in its jaws. It stays above the jaws, since they turn and may go below
/// the ground.
/// </summary>
internal sealed class BiteCameraAnchor : Behaviour
{
    protected override void OnEnable() => MoveAboveJaws();

    protected override void OnLateFrame() => MoveAboveJaws();

    /// <summary>Moves 1 metre above the bone of the jaws, to which the parent, the visible copy of the hero, is attached.</summary>
    private void MoveAboveJaws() => Transform.Position = Transform.Parent!.Parent!.Position + Vector3.UnitY;
}
