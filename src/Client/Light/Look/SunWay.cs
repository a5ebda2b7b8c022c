namespace KX;

/// <summary>Where the sun shines to.</summary>
internal record struct SunWay(Quaternion Rotation) : ILook<SunWay>
{
    /// <summary>It goes in steps of so many degrees: whenever it moves, the shadows of all that rests are drawn anew.</summary>
    private const float Step = 0.1f;

    static SunWay ILook<SunWay>.Read(LitScene scene) => new(scene.Sun.OrNull()?.Transform.Rotation ?? Quaternion.Identity);

    readonly void ILook<SunWay>.Show(LitScene scene)
    {
        if (scene.Sun.OrNull() is { } sun && Mathx.Angle(sun.Transform.Rotation, Rotation) >= Step) sun.Transform.Rotation = Rotation;
    }

    readonly SunWay ILook<SunWay>.Toward(in SunWay target, float t) => new(Quaternion.Slerp(Rotation, target.Rotation, t));
}
