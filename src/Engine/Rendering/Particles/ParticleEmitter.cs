/*
 * Turns a particle system's settings into new particles. TryPrepare captures the shape, mesh and
 * matrices, then Create makes one particle per call from the random numbers it is given. Find
 * picks a point and direction in the shape, and ToLive moves them into the space where the
 * particles live: local space for a carried system, world space otherwise. Skinned points skip
 * ToLive and go through fromWorld instead.
 */
using Engine.Graphics;

namespace Engine.Rendering.Particles;

/// <summary>Creates the new particles of one frame.</summary>
internal readonly struct ParticleEmitter
{
    private readonly ParticleSystem system;
    private readonly ParticleShape shape;
    private readonly Mesh? mesh;
    private readonly Matrix4x4 toLive;
    private readonly Matrix4x4 fromWorld;
    private readonly Quaternion tilt;
    private readonly float scale;
    private readonly float speedScale;

    private ParticleEmitter(ParticleSystem system, Mesh? mesh)
    {
        this.system = system;
        this.mesh = mesh;
        shape = system.Shape;
        var world = system.Transform.WorldMatrix;
        toLive = system.IsCarried ? Matrix4x4.Identity : world;
        // Only a carried system needs the inverse. A matrix that cannot be inverted, such as one
        // with a zero scale, falls back to identity, because Invert would leave NaN in every
        // element.
        if (!system.IsCarried || !Matrix4x4.Invert(world, out fromWorld)) fromWorld = Matrix4x4.Identity;
        tilt = Mathx.FromToRotation(Vector3.UnitY, shape.Direction);
        var size = Vector3.Abs(system.Transform.WorldScale);
        // Size is a single number, so the largest axis counts: a scale of (1, -3, 2) gives 3. It
        // applies to carried particles too, because ParticleQuads transforms only their centres.
        scale = MathF.Max(size.X, MathF.Max(size.Y, size.Z));

        // Carried particles move in local space, which is scaled already.
        speedScale = system.IsCarried ? 1 : scale;
    }

    /// <summary>Prepares the emission. False when the shape's mesh is missing or empty.</summary>
    public static bool TryPrepare(ParticleSystem system, out ParticleEmitter emitter)
    {
        emitter = default;
        var shape = system.Shape;
        var mesh = shape.Source switch
        {
            ParticleSource.Mesh => shape.Mesh,
            ParticleSource.Skin => shape.Skin.OrNull()?.Mesh,
            _ => null,
        };
        // Fewer than 3 indices make no triangle, and FindOnSurface would then take a remainder by
        // zero. The other sources pass with a null mesh.
        if (shape.Source is ParticleSource.Mesh or ParticleSource.Skin && (!mesh || mesh!.Indices.Length < 3)) return false;
        emitter = new ParticleEmitter(system, mesh);
        return true;
    }

    public Particle Create(ParticleRandom dice)
    {
        var (place, direction) = Find(dice);
        // The minimum keeps Left / Life in ParticleQuads.Run from dividing by zero.
        float life = MathF.Max(dice.In(system.Life), 0.01f);
        // The initializers draw in the written order, so reordering them changes what a given seed
        // produces.
        return new Particle
        {
            Position = place,
            Velocity = direction * (dice.In(system.StartSpeed) * speedScale),
            Life = life,
            Left = life,
            Size = dice.In(system.StartSize) * scale,
            Turn = dice.In(system.StartTurn) * Mathx.DegreesToRadians,
            Spin = dice.In(system.Spin) * Mathx.DegreesToRadians * ((dice.NextBits() & 1) == 0 ? 1 : -1),
            Color = (Color32)system.StartColor.Evaluate(dice.Next()),
            Seed = dice.NextBits(),
        };
    }

    /// <summary>Returns a random position in the shape and the initial direction, both in the space of the particles.</summary>
    private (Vector3 Position, Vector3 Direction) Find(ParticleRandom dice)
    {
        switch (shape.Source)
        {
            case ParticleSource.Cone:
                var (sin, cos) = MathF.SinCos(dice.Next() * MathF.Tau);
                // The area within a radius grows with its square, so the root spreads points
                // evenly: a draw of 0.25 gives 0.5. The same value sets the lean, so with an angle
                // of 25 that particle leans 12.5 degrees, and one at the centre goes straight.
                float aside = MathF.Sqrt(dice.Next());
                float lean = shape.Angle * Mathx.DegreesToRadians * aside;
                var around = new Vector3(cos, 0, sin);
                return ToLive(around * (shape.Radius * aside), (around * MathF.Sin(lean)) + new Vector3(0, MathF.Cos(lean), 0), tilt);
            case ParticleSource.Sphere:
                var direction = dice.Direction();
                // Volume grows with the cube of the radius, hence the cube root: a draw of 0.125
                // lands at half the radius.
                return ToLive(direction * (shape.Radius * MathF.Cbrt(dice.Next())), direction, Quaternion.Identity);
            case ParticleSource.Box:
                return ToLive((new Vector3(dice.Next(), dice.Next(), dice.Next()) - new Vector3(0.5f)) * shape.Size, shape.Direction, Quaternion.Identity);
            default:
                return FindOnSurface(dice);
        }
    }

    private (Vector3 Position, Vector3 Direction) ToLive(Vector3 place, Vector3 direction, Quaternion turn) => (
        Vector3.Transform(Vector3.Transform(place, turn), toLive),
        Mathx.NormalizeOrZero(Vector3.TransformNormal(Vector3.Transform(direction, turn), toLive)));

    /// <summary>Returns a random point on a random triangle of the emitting mesh, and the triangle's normal.</summary>
    private (Vector3 Position, Vector3 Direction) FindOnSurface(ParticleRandom dice)
    {
        // Picks by triangle number, not by area. With 12 indices there are 4 triangles, so a draw
        // of 7 gives triangle 3, whose corners start at index 9.
        int corner = (int)(dice.NextBits() % (uint)(mesh!.Indices.Length / 3)) * 3;
        var (a, b, c) = (PointAt(mesh.Indices[corner]), PointAt(mesh.Indices[corner + 1]), PointAt(mesh.Indices[corner + 2]));
        float u = dice.Next(), v = dice.Next();
        // Folds the far half of the parallelogram back onto the triangle: (0.8, 0.6) becomes (0.2,
        // 0.4).
        if (u + v > 1) (u, v) = (1 - u, 1 - v);
        var place = a + ((b - a) * u) + ((c - a) * v);
        var direction = Vector3.Cross(b - a, c - a);
        // The cross product of small edges is tiny, about 1e-6 for edges of 0.001, so it is
        // enlarged before being normalized.
        return shape.Source == ParticleSource.Skin
            ? (Vector3.Transform(place, fromWorld), Mathx.NormalizeOrZero(Vector3.TransformNormal(direction, fromWorld) * 1e4f))
            : ToLive(place, direction * 1e4f, Quaternion.Identity);
    }

    private Vector3 PointAt(int vertex) => shape.Source == ParticleSource.Skin ? Skinning.PositionOf(shape.Skin!, vertex) : mesh!.Vertices[vertex];
}
