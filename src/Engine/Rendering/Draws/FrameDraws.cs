using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draws meshes for a single frame without objects in the scene. They are culled and sorted like all others.</summary>
[Exposed]
public static class FrameDraws
{
    private static readonly List<FrameDraw> waiting = [];
    private static readonly List<int> owners = [];
    private static readonly List<Matrix4x4> matrices = [];
    private static readonly MaterialBlockPool blocks = new();

    internal static List<Matrix4x4> Matrices => matrices;

    /// <summary>Draws a mesh in this frame.</summary>
    /// <param name="camera">The only camera that draws it; null for all.</param>
    public static void DrawMesh(Mesh mesh, in Matrix4x4 matrix, Material material, int layer = 0, Camera? camera = null, int subMesh = 0,
        MaterialBlock? block = null, ShadowCasting shadowCasting = ShadowCasting.On, bool receivesShadows = true) =>
        Add(new FrameDraw(mesh, subMesh, material, layer, camera, blocks.Keep(block), shadowCasting, receivesShadows) { Box = mesh.Bounds }, [matrix]);

    /// <summary>Draws an instance of a mesh for each matrix. Arrays in the block hold the values of each instance.</summary>
    public static void DrawInstanced(Mesh mesh, int subMesh, Material material, ReadOnlySpan<Matrix4x4> matrices, MaterialBlock? block = null,
        ShadowCasting shadowCasting = ShadowCasting.On, bool receivesShadows = true, int layer = 0, Camera? camera = null) =>
        Add(new FrameDraw(mesh, subMesh, material, layer, camera, blocks.Keep(block), shadowCasting, receivesShadows) { Box = mesh.Bounds }, matrices);

    /// <summary>
    /// Draws many instances of a mesh, which the shader positions by arrays in the material block. They are culled as one object and cast no
    /// shadows.
    /// </summary>
    /// <param name="matrix">Applied to all instances.</param>
    /// <param name="box">The bounding box of all instances, before the matrix is applied.</param>
    public static void DrawSwarm(Mesh mesh, int count, in Matrix4x4 matrix, in Bounds box, Material material, MaterialBlock block, int layer = 0) =>
        Add(new FrameDraw(mesh, 0, material, layer, null, blocks.Keep(block), ShadowCasting.Off, false) { Box = box, Count = count }, [matrix]);

    /// <summary>Returns the draw of this frame to which a matrix belongs.</summary>
    /// <param name="matrix">The index in <see cref="Matrices"/>.</param>
    /// <param name="instance">The index of the matrix within that draw.</param>
    internal static FrameDraw At(int matrix, out int instance)
    {
        var draw = waiting[owners[matrix]];
        instance = matrix - draw.FirstMatrix;
        return draw;
    }

    internal static void Clear()
    {
        owners.Clear();
        waiting.Clear();
        matrices.Clear();
        blocks.Reset();
    }

    private static void Add(FrameDraw draw, ReadOnlySpan<Matrix4x4> instances)
    {
        if (!draw.Mesh || !draw.Material || draw.Mesh.SubMeshes.Count == 0) return;
        for (int i = 0; i < instances.Length; i++) owners.Add(waiting.Count);
        waiting.Add(draw with { FirstMatrix = matrices.Count });
        matrices.AddRange(instances);
    }
}

/// <summary>A draw that was requested for this frame.</summary>
internal readonly record struct FrameDraw(Mesh Mesh, int SubMesh, Material Material, int Layer, [property: BareReference] Camera? Camera, MaterialBlock? Block,
    ShadowCasting ShadowCasting, bool ReceivesShadows)
{
    public int FirstMatrix { get; init; }

    /// <summary>The number of instances that share a matrix: 1, or the size of the swarm for <see cref="FrameDraws.DrawSwarm"/>.</summary>
    public int Count { get; init; } = 1;

    /// <summary>The bounding box of the mesh, or of all instances of a swarm, before the matrix is applied.</summary>
    public Bounds Box { get; init; }
}
