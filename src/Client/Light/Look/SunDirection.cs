namespace KX;

/// <summary>Where the sun shines to.</summary>
internal record struct SunDirection(Quaternion Rotation) : ILightingSetting<SunDirection>
{
    /// <summary>It goes in steps of so many degrees: whenever it moves, the shadows of all that rests are drawn anew.</summary>
    private const float Step = 0.1f;

    static SunDirection ILightingSetting<SunDirection>.Read(LitScene scene) => new(scene.Sun.OrNull()?.Transform.Rotation ?? Quaternion.Identity);

    readonly void ILightingSetting<SunDirection>.Show(LitScene scene)
    {
        if (scene.Sun.OrNull() is { } sun && Mathx.Angle(sun.Transform.Rotation, Rotation) >= Step) sun.Transform.Rotation = Rotation;
    }

    readonly SunDirection ILightingSetting<SunDirection>.Lerp(in SunDirection target, float t) => new(Quaternion.Slerp(Rotation, target.Rotation, t));
}
