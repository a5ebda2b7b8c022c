using Engine.Graphics;

namespace Engine.Rendering.Particles;

/// <summary>The type of an emitter's shape. The values are stored.</summary>
public enum ParticleSource
{
    /// <summary>A disc; the particles spread from it within an angle.</summary>
    Cone = 0,
    Sphere = 1,
    Box = 2,

    /// <summary>The surface of a mesh.</summary>
    Mesh = 3,

    /// <summary>The surface of a skinned mesh in its current pose.</summary>
    Skin = 4,
}

/// <summary>The shape that emits particles, in local space, and their initial direction.</summary>
[Record]
public sealed class ParticleShape
{
    public ParticleSource Source;
    public float Radius = 0.5f;

    /// <summary>The maximum deviation from a cone's direction, in degrees. With 0, all particles move in parallel.</summary>
    public float Angle = 25;

    /// <summary>The initial direction for cones and boxes. The other shapes emit outwards.</summary>
    public Vector3 Direction = Vector3.UnitY;

    public Vector3 Size = Vector3.One;
    public Mesh? Mesh;

    /// <summary>The skinned mesh for <see cref="ParticleSource.Skin"/>. Without one, that source emits nothing.</summary>
    public SkinnedMeshRenderer? Skin;
}

/// <summary>A burst: a number of particles emitted at once.</summary>
/// <param name="Time">In seconds from the start of each loop.</param>
[Record]
public record struct ParticleBurst(float Time, int Count);
