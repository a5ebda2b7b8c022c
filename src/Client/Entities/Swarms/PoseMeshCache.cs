using Engine.Graphics;

namespace KX;

/// <summary>The meshes that all models of one kind share: one for each pose, and a pool for cross-fades.</summary>
internal sealed class PoseMeshCache
{
    private static readonly Dictionary<Mesh, PoseMeshCache> mMeshCount = [];

    private readonly Mesh baseMesh;
    private readonly Dictionary<MAnimationData, Mesh?[]> poses = [];
    private readonly Stack<Mesh> spare = [];
    private int users;

    private PoseMeshCache(Mesh baseMesh) => this.baseMesh = baseMesh;

    /// <summary>The name of the base mesh, for log messages.</summary>
    public string Name => baseMesh.Name;

    /// <summary>Returns the cache that all models with this base mesh share. Each model calls <see cref="Release"/> at its end.</summary>
    public static PoseMeshCache Acquire(Mesh baseMesh)
    {
        if (!mMeshCount.TryGetValue(baseMesh, out var meshes)) mMeshCount[baseMesh] = meshes = new PoseMeshCache(baseMesh);
        meshes.users++;
        return meshes;
    }

    public void Release()
    {
        if (--users > 0) return;
        mMeshCount.Remove(baseMesh);
        foreach (var mesh in poses.Values.SelectMany(static some => some).Concat(spare)) EngineObject.Destroy(mesh);
    }

    public Mesh Get(MAnimationData clip, int frame)
    {
        if (!poses.TryGetValue(clip, out var frames)) poses[clip] = frames = new Mesh?[clip.frameCount];
        if (frames[frame].OrNull() is { } known) return known;
        var mesh = Copy($"{clip.Name} {frame}");
        mesh.Vertices = clip.GetP(frame);
        mesh.RecalculateNormals();
        return frames[frame] = mesh;
    }

    /// <summary>Rents a mesh for the cross-fade of one model, until <see cref="Return"/>.</summary>
    public Mesh Rent() => spare.TryPop(out var mesh) ? mesh : Copy("Fade");

    public void Return(Mesh mesh) => spare.Push(mesh);

    private Mesh Copy(string name)
    {
        var copy = new Mesh { Name = name };
        copy.Combine([(baseMesh, Matrix4x4.Identity)]);
        return copy;
    }
}
