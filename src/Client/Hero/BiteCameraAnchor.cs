namespace KX.Entites;

/// <summary>What the camera follows while something has the hero in its jaws: they turn, and may go down below the ground.</summary>
internal sealed class BiteCameraAnchor : Behaviour
{
    protected override void OnEnable() => Rise();

    protected override void OnLateFrame() => Rise();

    /// <summary>It is part of what is seen of him there.</summary>
    private void Rise() => Transform.Position = Transform.Parent!.Parent!.Position + Vector3.UnitY;
}
