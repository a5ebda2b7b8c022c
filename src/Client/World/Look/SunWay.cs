/*
 * Reads, blends and sets the rotation of the scene's sun, with no rotation standing in when there
 * is none.
 */
namespace KX;

/// <summary>Where the sun shines to.</summary>
public record struct SunWay(Quaternion Rotation) : ILook<SunWay>
{
    static SunWay ILook<SunWay>.Read(LitScene scene) => new(scene.Sun.OrNull()?.Transform.Rotation ?? Quaternion.Identity);

    readonly void ILook<SunWay>.Show(LitScene scene)
    {
        if (scene.Sun.OrNull() is { } sun) sun.Transform.Rotation = Rotation;
    }

    /// <summary>
    /// Halfway from 0° to 90° about one axis gives 45°.
    /// </summary>
    readonly SunWay ILook<SunWay>.Toward(in SunWay target, float t) => new(Quaternion.Slerp(Rotation, target.Rotation, t));
}
