namespace KX.Entites;

/// <summary>
/// What the camera follows while a creature holds the hero in its jaws: a point above them, since they turn and may go below the ground.
/// </summary>
internal sealed class BiteCameraAnchor : Behaviour
{
    protected override void OnEnable() => MoveAboveJaws();

    protected override void OnLateFrame() => MoveAboveJaws();

    /// <summary>Moves to 1 metre above the jaw bone, the grandparent: the parent is the hero's visible copy.</summary>
    private void MoveAboveJaws() => Transform.Position = Transform.Parent!.Parent!.Position + Vector3.UnitY;
}
