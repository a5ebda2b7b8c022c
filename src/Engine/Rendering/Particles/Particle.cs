namespace Engine.Rendering.Particles;

/// <summary>A live particle. Code may modify it in place.</summary>
public struct Particle
{
    /// <summary>In world space, or in local space if <see cref="ParticleSystem.IsCarried"/> is set. So is the velocity.</summary>
    public Vector3 Position;
    public Vector3 Velocity;

    /// <summary>The remaining lifetime in seconds.</summary>
    public float Left;

    /// <summary>The total lifetime in seconds.</summary>
    public float Life;

    /// <summary>The initial width, in world units.</summary>
    public float Size;

    /// <summary>The rotation in radians.</summary>
    public float Turn;

    /// <summary>The angular velocity in radians per second.</summary>
    public float Spin;

    /// <summary>The initial colour.</summary>
    public Color32 Color;

    /// <summary>A random number, for effects that vary from particle to particle.</summary>
    public uint Seed;
}
