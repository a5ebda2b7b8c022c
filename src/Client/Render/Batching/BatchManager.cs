using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using KX.TreeNode;

namespace KX.Manager;

/// <summary>Combines the still parts of a scene: collects what can be drawn as one, leaves out what is shared too much, and joins the rest.</summary>
[Exposed]
public class BatchManager : View
{
    /// <summary>The tag of objects that stay as they are.</summary>
    public const string NO_BATCH_TAG = "NotBatch";

    /// <summary>What is drawn later can be seen through, and needs its own place in the order.</summary>
    private const int LastSolidQueue = 2500;

    [Exposed] public bool enableBatch = true;

    /// <summary>Whether only things in the same square of the ground are joined, and how large those are.</summary>
    [Exposed] public bool enableGridBatch;
    [Exposed] public int batchGridWidth = 100;
    [Exposed] public int batchGridHeight = 100;

    /// <summary>A mesh that so many share costs less as it is.</summary>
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

    /// <summary>Told of every scene that comes beside others. It does nothing, since equal meshes are drawn as one anyway: a hot fix may give it a body.</summary>
    [Exposed]
    public void StartBatch(Scene scene)
    {
    }

    // ---- The steps, for whoever gives it one -----------------------------------------------------------------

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
            if (!meshStats.TryGetValue(renderer.Mesh!, out var sharers)) meshStats.Add(renderer.Mesh!, sharers = []);
            sharers.Add(renderer);
        }
    }

    public void FilterMeshRenders()
    {
        foreach (var sharers in meshStats.Values)
            if (sharers.Count >= sharedMeshDuplicateLimit) sharers.ForEach(renderer => batchRoot!.Remove(renderer));
    }

    public void CombineGameObjects()
    {
        if (batchRoot is null) return;
        meshStats.Clear();
        Scenes.Move(CombineBatchNode(batchRoot, 0, null), batchScene!);
    }

    private static bool BatchCheck(MeshRenderer renderer) =>
        renderer.GameObject.ActiveInHierarchy && renderer.Tag != NO_BATCH_TAG && !Array.Exists(renderer.SharedMaterials, static material => material && material!.RenderQueue > LastSolidQueue);

    /// <summary>Makes an object for each node, called like it, below that of the node above.</summary>
    private static GameObject CombineBatchNode(BatchNode node, int index, Transform? parent)
    {
        var made = new GameObject($"{node.Tag}{index}[{node.Name}]");
        if (parent) made.Transform.SetParent(parent);
        if (node.IsGroup) Combine(node.Renderers, made);
        int number = 0;
        foreach (var child in node.Children.Values) CombineBatchNode(child, number++, made.Transform);
        return made;
    }

    /// <summary>Joins those whose mesh has one part and no baked light. The others stay as they are.</summary>
    private static void Combine(List<MeshRenderer> renderers, GameObject into)
    {
        var joined = renderers.FindAll(static renderer => renderer.LightMapIndex < 0 && renderer.Mesh.OrNull()?.SubMeshes.Count == 1);
        if (joined.Count < 2) return;
        var all = into.AddComponent<MeshRenderer>();
        all.Mesh = new Mesh { Name = into.Name };
        all.Mesh.Combine([.. joined.Select(static renderer => (renderer.Mesh!, renderer.Transform.WorldMatrix))]);
        (all.SharedMaterials, all.ReceivesShadows, all.ShadowCasting) = (joined[0].SharedMaterials, joined[0].ReceivesShadows, joined[0].ShadowCasting);
        foreach (var renderer in joined) renderer.Enabled = false;
    }
}
