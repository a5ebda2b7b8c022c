namespace KX;

/// <summary>The direction of the sunlight.</summary>
internal record struct SunDirection(Quaternion Rotation) : ILightingSetting<SunDirection>
{
    /// <summary>The smallest rotation that is applied, in degrees. Every rotation makes the cached shadows of static objects invalid.</summary>
    private const float Step = 0.1f;

    static SunDirection ILightingSetting<SunDirection>.Read(LitScene scene) => new(scene.Light.OrNull()?.Transform.Rotation ?? Quaternion.Identity);

    readonly void ILightingSetting<SunDirection>.Show(LitScene scene)
    {
        if (scene.Light.OrNull() is { } sun && Mathx.Angle(sun.Transform.Rotation, Rotation) >= Step) sun.Transform.Rotation = Rotation;
    }

    readonly SunDirection ILightingSetting<SunDirection>.Lerp(in SunDirection target, float t) => new(Quaternion.Slerp(Rotation, target.Rotation, t));
}
