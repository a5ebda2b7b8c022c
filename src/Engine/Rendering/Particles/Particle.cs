namespace Engine.Rendering.Particles;

/// <summary>One live particle. Code may change it in place.</summary>
public struct Particle
{
    /// <summary>In the world, or seen from the system's object when that carries its particles.</summary>
    public Vector3 Position;
    public Vector3 Velocity;

    /// <summary>Seconds until it is gone.</summary>
    public float Left;

    /// <summary>Seconds it lives in all.</summary>
    public float Life;

    /// <summary>Its width at birth.</summary>
    public float Size;

    /// <summary>In radians.</summary>
    public float Turn;

    /// <summary>In radians a second.</summary>
    public float Spin;

    /// <summary>Its colour at birth.</summary>
    public Color32 Color;

    /// <summary>A number of its own, for whatever is to differ from particle to particle.</summary>
    public uint Seed;
}
