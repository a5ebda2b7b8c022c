/*
 * Writes four world-space vertices per particle, facing as the system asks. Build copies the
 * camera's and system's values into fields, reserves the quads and passes this object to Workers,
 * which has Run handle ranges of particles. Run only reads those fields and writes only the
 * vertices of its own range, so ranges can run side by side. Spread supplies the two half-extents
 * from which Run makes the corners.
 */
using Engine.Graphics;

namespace Engine.Rendering.Particles;

/// <summary>Builds the quads of a system's particles for a camera, on all cores and directly in GPU memory.</summary>
internal sealed class ParticleQuads : IParallelWork
{
    private const int ParticlesPerRange = 1024;

    private ParticleCloud cloud = null!;
    private LifeTable table = null!;
    private Matrix4x4 toWorld;
    private Vector3 eye, right, up;
    private ParticleFacing facing;
    private float stretch;

    public DynamicQuads Shape { get; } = new();

    public void Build(ParticleCloud cloud, Camera camera)
    {
        int count = cloud.Count;
        if (count == 0) return;
        var system = cloud.System;
        (this.cloud, table, facing, stretch, toWorld) = (cloud, system.OverLife, system.Facing, system.Stretch, cloud.ToWorld);
        var view = camera.Transform;
        (eye, right, up) = (view.Position, view.Right, view.Up);
        // Must come before the workers start, because Run writes into Shape.Vertices by particle
        // index.
        Shape.TakeQuads(count);
        Workers.Run(this, count, ParticlesPerRange);
    }

    public void Run(int start, int end)
    {
        var particles = cloud.Live;
        var vertices = Shape.Vertices;
        // Particles that already live in world space have an identity matrix and skip the
        // transform.
        bool isCarried = !toWorld.IsIdentity;
        for (int i = start; i < end; i++)
        {
            ref readonly var particle = ref particles[i];
            var center = isCarried ? Vector3.Transform(particle.Position, toWorld) : particle.Position;
            // The table is read by elapsed fraction: a Life of 4 with 3 left gives 0.25.
            table.At(1 - (particle.Left / particle.Life), out float size, out var color);
            Spread(particle, center, size * particle.Size / 2, out var along, out var across);
            // Clamping keeps each product within a byte, whatever the gradient returns. The cast
            // drops the fraction.
            var painted = new Color32((byte)(particle.Color.R * Math.Clamp(color.X, 0, 1)), (byte)(particle.Color.G * Math.Clamp(color.Y, 0, 1)),
                (byte)(particle.Color.B * Math.Clamp(color.Z, 0, 1)), (byte)(particle.Color.A * Math.Clamp(color.W, 0, 1)));
            // Particle i owns vertices i * 4 to i * 4 + 3, so particles 1024 to 2047 fill 4096 to
            // 8191.
            var quad = vertices.Slice(i * 4, 4);
            quad[0] = new DynamicVertex(center - along - across, painted, new Vector2(0, 0));
            quad[1] = new DynamicVertex(center - along + across, painted, new Vector2(0, 1));
            quad[2] = new DynamicVertex(center + along - across, painted, new Vector2(1, 0));
            quad[3] = new DynamicVertex(center + along + across, painted, new Vector2(1, 1));
        }
    }

    /// <summary>Returns the vectors from the centre of a particle's quad to the middles of two adjacent sides.</summary>
    /// <param name="half">Half the width of the particle.</param>
    private void Spread(in Particle particle, Vector3 center, float half, out Vector3 along, out Vector3 across)
    {
        var (sin, cos) = MathF.SinCos(particle.Turn);
        switch (facing)
        {
            case ParticleFacing.Way:
                var velocity = Vector3.TransformNormal(particle.Velocity, toWorld);
                float speed = velocity.Length();
                // Dividing by speed normalizes the velocity. With half 0.1, stretch 0.1 and speed
                // 10, the length is 0.1 * 2 = 0.2. Near standstill there is no usable direction,
                // so the camera's up replaces it.
                across = speed > 1e-4f ? velocity * (half * (1 + (stretch * speed)) / speed) : up * half;
                // Perpendicular to both the path and the line of sight, which turns the quad's
                // flat side to the camera. Seen exactly along its path, the quad has no width.
                along = Mathx.NormalizeOrZero(Vector3.Cross(across, center - eye)) * half;
                return;
            case ParticleFacing.Ground:
                along = new Vector3(cos, 0, sin) * half;
                across = new Vector3(-sin, 0, cos) * half;
                return;
            case ParticleFacing.Tumbling:
                // Rotates about an axis of its own, which the seed determines.
                var (leanSin, leanCos) = MathF.SinCos((particle.Seed & 0xFFFF) * (MathF.Tau / 0x10000));
                var axis = Vector3.Normalize(new Vector3(leanCos, 0.4f, leanSin));
                along = axis * half;
                // Horizontal and at right angles to the axis, so across circles the axis as Turn
                // grows while along stays fixed. The seed's low 16 bits cover one full circle:
                // 0x4000 is a quarter turn.
                var side = Vector3.Normalize(new Vector3(-leanSin, 0, leanCos));
                across = ((side * cos) + (Vector3.Cross(axis, side) * sin)) * half;
                return;
            default:
                // Turns the camera's right and up together within its plane, so the quad stays
                // square and parallel to the screen.
                along = ((right * cos) + (up * sin)) * half;
                across = ((up * cos) - (right * sin)) * half;
                return;
        }
    }
}
