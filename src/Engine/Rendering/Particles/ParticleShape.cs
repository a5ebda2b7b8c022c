using Engine.Graphics;

namespace Engine.Rendering.Particles;

/// <summary>Where particles come from. The numbers are stored.</summary>
public enum ParticleSource
{
    /// <summary>A disc; the particles spread from it within an angle.</summary>
    Cone = 0,
    Sphere = 1,
    Box = 2,

    /// <summary>The surface of a mesh.</summary>
    Mesh = 3,

    /// <summary>The surface of a figure in its present pose.</summary>
    Skin = 4,
}

/// <summary>The body that particles come out of, seen from the system's object, and the way they set off.</summary>
[Record]
public sealed class ParticleShape
{
    public ParticleSource Source;
    public float Radius = 0.5f;

    /// <summary>How far from the shape's direction a cone lets particles stray, in degrees. 0 sends all along it.</summary>
    public float Angle = 25;

    /// <summary>Where cones and boxes send their particles.</summary>
    public Vector3 Direction = Vector3.UnitY;

    public Vector3 Size = Vector3.One;
    public Mesh? Mesh;

    /// <summary>May be given at any time; without one nothing comes.</summary>
    public SkinnedMeshRenderer? Skin;
}

/// <summary>Particles that come all at once.</summary>
[Record]
public record struct ParticleBurst(float Time, int Count);
