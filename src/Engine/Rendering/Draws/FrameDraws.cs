using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draws without an object in the scene, asked for anew each frame. They are culled and ordered with everything else.</summary>
[Exposed]
public static class FrameDraws
{
    private static readonly List<FrameDraw> waiting = [];
    private static readonly List<int> owners = [];
    private static readonly List<Matrix4x4> matrices = [];
    private static readonly BlockPool blocks = new();

    internal static List<Matrix4x4> Matrices => matrices;

    /// <summary>Shows a mesh in this frame.</summary>
    /// <param name="camera">The only camera that sees it; null for all.</param>
    public static void DrawMesh(Mesh mesh, in Matrix4x4 matrix, Material material, int layer = 0, Camera? camera = null, int subMesh = 0,
        MaterialBlock? block = null, ShadowCasting shadowCasting = ShadowCasting.On, bool receivesShadows = true) =>
        Add(new FrameDraw(mesh, subMesh, material, layer, camera, blocks.Keep(block), shadowCasting, receivesShadows) { Box = mesh.Bounds }, [matrix]);

    /// <summary>Shows a mesh once for each matrix. Lists in the block give each instance its own values.</summary>
    public static void DrawInstanced(Mesh mesh, int subMesh, Material material, ReadOnlySpan<Matrix4x4> matrices, MaterialBlock? block = null,
        ShadowCasting shadowCasting = ShadowCasting.On, bool receivesShadows = true, int layer = 0, Camera? camera = null) =>
        Add(new FrameDraw(mesh, subMesh, material, layer, camera, blocks.Keep(block), shadowCasting, receivesShadows) { Box = mesh.Bounds }, matrices);

    /// <summary>Shows a mesh many times with one matrix: the shader moves each as the lists in the block say. They are seen or not as one.</summary>
    /// <param name="box">What all of them take up before the matrix moves it.</param>
    public static void DrawSwarm(Mesh mesh, int count, in Matrix4x4 matrix, in Bounds box, Material material, MaterialBlock block, int layer = 0) =>
        Add(new FrameDraw(mesh, 0, material, layer, null, blocks.Keep(block), ShadowCasting.Off, false) { Box = box, Count = count }, [matrix]);

    /// <summary>The draw that a matrix belongs to, and which of its instances it places.</summary>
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

/// <summary>What was asked to be drawn in this frame.</summary>
internal readonly record struct FrameDraw(Mesh Mesh, int SubMesh, Material Material, int Layer, [property: BareReference] Camera? Camera, MaterialBlock? Block,
    ShadowCasting ShadowCasting, bool ReceivesShadows)
{
    public int FirstMatrix { get; init; }

    /// <summary>How often each matrix shows the mesh.</summary>
    public int Count { get; init; } = 1;

    /// <summary>What is shown takes up so much before its matrix moves it.</summary>
    public Bounds Box { get; init; }
}
