using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using KX.TreeNode;

namespace KX.Manager;

/// <summary>Static batching: merges opaque meshes of a scene. Not active: only a method patch can call its steps.</summary>
[Exposed]
public class BatchManager : View
{
    /// <summary>The tag of objects that are never merged.</summary>
    public const string NO_BATCH_TAG = "NotBatch";

    /// <summary>The last render queue of opaque materials. Transparent objects are not merged, since they have to be sorted one by one.</summary>
    private const int LastSolidQueue = 2500;

    /// <summary>Whether meshes should be merged. Only stored, for method patches.</summary>
    [Exposed] public bool enableBatch = true;

    /// <summary>Whether only renderers in the same cell of a horizontal grid are merged.</summary>
    [Exposed] public bool enableGridBatch;

    /// <summary>The size of a grid cell along the x axis, in metres.</summary>
    [Exposed] public int batchGridWidth = 100;

    /// <summary>The size of a grid cell along the z axis, in metres.</summary>
    [Exposed] public int batchGridHeight = 100;

    /// <summary>A mesh that at least so many renderers share is not merged, since instancing costs less.</summary>
    [Exposed] public int sharedMeshDuplicateLimit = int.MaxValue;

    [Runtime] public Scene? batchScene;

    private readonly Dictionary<Mesh, List<MeshRenderer>> meshStats = [];

    public BatchNode? batchRoot { get; private set; }

    [Exposed]
    public void ResetConfig()
    {
        (enableBatch, enableGridBatch, sharedMeshDuplicateLimit) = (true, false, int.MaxValue);
        (batchGridWidth, batchGridHeight) = (100, 100);
    }

    [Exposed] public void StartBatch() => StartBatch(Scenes.Active);

    /// <summary>Called for additively loaded scenes. Does nothing, since equal meshes are instanced anyway; a method patch can replace it.</summary>
    [Exposed]
    public void StartBatch(Scene scene)
    {
    }

    // ---- The steps of batching, for a method patch that uses them --------------------------------------------

    public void CollectBatchObjs()
    {
        batchRoot = new BatchNode(this);
        meshStats.Clear();
        var found = new List<MeshRenderer>();
        foreach (var root in batchScene?.Roots ?? []) root.GetComponentsInChildren(found);
        foreach (var renderer in found.Where(BatchCheck))
        {
            batchRoot.Insert(renderer);
            if (!renderer.Mesh) continue;
            if (!meshStats.TryGetValue(renderer.Mesh!, out var renderers)) meshStats.Add(renderer.Mesh!, renderers = []);
            renderers.Add(renderer);
        }
    }

    public void FilterMeshRenders()
    {
        foreach (var renderers in meshStats.Values)
            if (renderers.Count >= sharedMeshDuplicateLimit) renderers.ForEach(renderer => batchRoot!.Remove(renderer));
    }

    public void CombineGameObjects()
    {
        if (batchRoot is null) return;
        meshStats.Clear();
        Scenes.Move(CombineBatchNode(batchRoot, 0, null), batchScene!);
    }

    private static bool BatchCheck(MeshRenderer renderer) =>
        renderer.GameObject.ActiveInHierarchy && renderer.Tag != NO_BATCH_TAG && !Array.Exists(renderer.SharedMaterials, static material => material && material!.RenderQueue > LastSolidQueue);

    /// <summary>Creates an object for a node, with the merged mesh of its renderers, and children for the nodes below it.</summary>
    /// <param name="index">The node's index among its siblings, for the object's name.</param>
    private static GameObject CombineBatchNode(BatchNode node, int index, Transform? parent)
    {
        var made = new GameObject($"{node.Tag}{index}[{node.Name}]");
        if (parent) made.Transform.SetParent(parent);
        if (node.IsGroup) Combine(node.Renderers, made);
        int number = 0;
        foreach (var child in node.Children.Values) CombineBatchNode(child, number++, made.Transform);
        return made;
    }

    /// <summary>
    /// Merges two or more renderers into one on the target object, and disables the originals. Skips those with a light map, several submeshes, or
    /// lines or points.
    /// </summary>
    private static void Combine(List<MeshRenderer> renderers, GameObject into)
    {
        var joined = renderers.FindAll(static renderer => renderer.LightMapIndex < 0 && renderer.Mesh.OrNull()?.SubMeshes is [{ Topology: MeshTopology.Triangles }]);
        if (joined.Count < 2) return;
        var all = into.AddComponent<MeshRenderer>();
        all.Mesh = new Mesh { Name = into.Name };
        all.Mesh.Combine([.. joined.Select(static renderer => (renderer.Mesh!, renderer.Transform.WorldMatrix))]);
        (all.SharedMaterials, all.ReceivesShadows, all.ShadowCasting) = (joined[0].SharedMaterials, joined[0].ReceivesShadows, joined[0].ShadowCasting);
        foreach (var renderer in joined) renderer.Enabled = false;
    }
}
