using Engine.Physics;

namespace KX.Game;

/// <summary>Moves an effect to the height of the ground below it, in every frame.</summary>
public class EffectHeightOnGround : Behaviour
{
    /// <summary>The index of the ground layer.</summary>
    public int ground = 10;

    /// <summary>The height above the effect at which the raycast starts.</summary>
    public float rawHeight = 5;
    public Vector3 offsetPos;

    [Runtime] public Vector3 pos;

    protected override void OnEnable() => Transform.LocalPosition = offsetPos;

    protected override void OnFrame()
    {
        var place = Transform.Position;
        pos = place + new Vector3(0, rawHeight, 0);
        if (PhysicsWorld.Raycast(pos, -Vector3.UnitY, float.PositiveInfinity, 1 << ground, out var hit)) Transform.Position = place with { Y = hit.Point.Y + offsetPos.Y };
    }
}
