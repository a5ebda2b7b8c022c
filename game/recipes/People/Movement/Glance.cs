using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>A pose with the head turned in one direction. Blended with others, it lets characters look in any direction.</summary>
public sealed class Glance : Recipe<AnimationClip>
{
    /// <summary>The direction of the turn, as an angle around the straight view, in degrees: 0 is down, 90 left, 180 up, 270 right.</summary>
    public float Around;

    /// <summary>Angle between the look and straight ahead, in degrees.</summary>
    public float Degrees;

    protected override AnimationClip Build(RecipeContext context)
    {
        var (sin, cos) = MathF.SinCos(Around * Mathx.DegreesToRadians);
        var turn = new Vector3(cos, -sin, 0) * Degrees;
        return new ClipBuilder(1, WrapMode.Loop, rate: 1)
            .Add(new ClipChannel(Skeleton.Neck, ChannelKind.Rotation), _ => Mathx.Euler(turn * 0.4f).AsVector4())
            .Add(new ClipChannel(Skeleton.Head, ChannelKind.Rotation), _ => Mathx.Euler(turn * 0.6f).AsVector4())
            .ToClip();
    }
}
