using System.Runtime.InteropServices;
using Engine.Graphics;

namespace Engine.Rendering.Particles;

/// <summary>Turns particles into rectangles for a camera, straight in the device's memory and on all cores.</summary>
internal sealed unsafe class ParticleQuads : IParallelWork
{
    private const int ParticlesPerRange = 1024;

    private static readonly Vector2[] texture = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)];

    private ParticleCloud cloud = null!;
    private LifeTable table = null!;
    private Matrix4x4 toWorld;
    private Vector3 eye, right, up;
    private ParticleFacing facing;
    private float stretch;
    private Vector3* places;
    private Color32* colors;
    private Vector2* uvs;

    /// <summary>Holds only the corners of the triangles: the vertices are new for every camera.</summary>
    public Mesh Mesh { get; } = new() { Name = "Particles", HasOwnVertices = false };

    public FrameVertices Vertices { get; } = new();

    public void Build(ParticleCloud cloud, Camera camera)
    {
        int count = cloud.Count;
        if (count == 0) return;
        var system = cloud.System;
        (this.cloud, table, facing, stretch, toWorld) = (cloud, system.OverLife, system.Facing, system.Stretch, cloud.ToWorld);
        var view = camera.Transform;
        (eye, right, up) = (view.Position, view.Right, view.Up);
        MakeCorners(count);
        places = (Vector3*)Vertices.Take(VertexInput.Position, count * 4, sizeof(Vector3));
        colors = (Color32*)Vertices.Take(VertexInput.Color, count * 4, sizeof(Color32));
        uvs = (Vector2*)Vertices.Take(VertexInput.Uv0, count * 4, sizeof(Vector2));
        Vertices.Array.SetIndices(MeshBuffers.Of(Mesh).Corners);
        Workers.Run(this, count, ParticlesPerRange);
    }

    public void Run(int start, int end)
    {
        var particles = cloud.Live;
        bool isCarried = !toWorld.IsIdentity;
        for (int i = start; i < end; i++)
        {
            ref readonly var particle = ref particles[i];
            var center = isCarried ? Vector3.Transform(particle.Position, toWorld) : particle.Position;
            table.At(1 - (particle.Left / particle.Life), out float size, out var color);
            Spread(particle, center, size * particle.Size / 2, out var along, out var across);
            int at = i * 4;
            (places[at], places[at + 1], places[at + 2], places[at + 3]) = (center - along - across, center - along + across, center + along + across, center + along - across);
            var painted = new Color32((byte)(particle.Color.R * Math.Clamp(color.X, 0, 1)), (byte)(particle.Color.G * Math.Clamp(color.Y, 0, 1)),
                (byte)(particle.Color.B * Math.Clamp(color.Z, 0, 1)), (byte)(particle.Color.A * Math.Clamp(color.W, 0, 1)));
            for (int corner = 0; corner < 4; corner++) (colors[at + corner], uvs[at + corner]) = (painted, texture[corner]);
        }
    }

    public void Free() => EngineObject.DestroyNow(Mesh);

    /// <summary>Finds the directions of a rectangle's sides, each half as long as the side.</summary>
    private void Spread(in Particle particle, Vector3 center, float half, out Vector3 along, out Vector3 across)
    {
        var (sin, cos) = MathF.SinCos(particle.Turn);
        switch (facing)
        {
            case ParticleFacing.Way:
                var way = particle.Velocity;
                float speed = way.Length();
                across = speed > 1e-4f ? way * (half * (1 + (stretch * speed)) / speed) : up * half;
                along = Mathx.NormalizeOrZero(Vector3.Cross(across, center - eye)) * half;
                return;
            case ParticleFacing.Ground:
                along = new Vector3(cos, 0, sin) * half;
                across = new Vector3(-sin, 0, cos) * half;
                return;
            case ParticleFacing.Tumbling:
                // Turns about an axis of its own, which leans as its number says.
                var (leanSin, leanCos) = MathF.SinCos((particle.Seed & 0xFFFF) * (MathF.Tau / 0x10000));
                var axis = new Vector3(leanCos, 0.4f, leanSin);
                along = Vector3.Normalize(axis) * half;
                var side = Vector3.Normalize(new Vector3(-leanSin, 0, leanCos));
                across = ((side * cos) + (Vector3.Cross(along, side) * (sin / half))) * half;
                return;
            default:
                along = ((right * cos) + (up * sin)) * half;
                across = ((up * cos) - (right * sin)) * half;
                return;
        }
    }

    /// <summary>Makes two triangles for each particle. They stay the same, so there is only ever more to add.</summary>
    private void MakeCorners(int count)
    {
        if (Mesh.Indices.Length < count * 6)
        {
            int[] corners = new int[(int)BitOperations.RoundUpToPowerOf2((uint)Math.Max(count, ParticleCloud.LeastRoom)) * 6];
            for (int i = 0; i < corners.Length / 6; i++)
            {
                ReadOnlySpan<int> two = [i * 4, (i * 4) + 1, (i * 4) + 2, i * 4, (i * 4) + 2, (i * 4) + 3];
                two.CopyTo(corners.AsSpan(i * 6));
            }

            Mesh.SetTriangles(corners);
        }

        Mesh.ShowCorners(count * 6);
    }
}
