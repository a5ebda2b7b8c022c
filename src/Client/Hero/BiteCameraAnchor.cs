namespace KX.Entites;

/// <summary>
/// A point above a creature's jaws, which the camera follows while they hold the hero. The jaws themselves turn, and may go below the ground.
/// </summary>
internal sealed class BiteCameraAnchor : Behaviour
{
    protected override void OnEnable() => MoveAboveJaws();

    protected override void OnLateFrame() => MoveAboveJaws();

    /// <summary>Moves to 1 metre above the jaw bone, which is the grandparent. The parent is the hero's visible copy.</summary>
    private void MoveAboveJaws() => Transform.Position = Transform.Parent!.Parent!.Position + Vector3.UnitY;
}
