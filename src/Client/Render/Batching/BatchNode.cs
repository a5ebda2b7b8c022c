using Engine.Rendering;
using KX.Manager;

namespace KX.TreeNode;

/// <summary>
/// A tree that groups renderers by materials, shadow setting, grid cell and light map. Only renderers of the same group are merged.
/// </summary>
/// <remarks>The tree has a level for each criterion. Its leaves are the groups.</remarks>
public sealed class BatchNode
{
    private static readonly (string Tag, Func<MeshRenderer, BatchManager, string> GetKey)[] levels =
    [
        ("BatchRoot", static (renderer, _) => string.Concat(renderer.SharedMaterials.OfType<Engine.Graphics.Material>().Select(static material => $"<{material.InstanceId}>"))),
        ("Mat", static (renderer, _) => $"{renderer.ReceivesShadows}"),
        ("Shadow", GetCell),
        ("Grid", static (renderer, _) => $"{renderer.LightMapIndex}"),
        ("LightMap", static (_, _) => "1"),
    ];

    private readonly BatchManager settings;
    private readonly int level;

    public BatchNode(BatchManager settings) : this(settings, 0, "")
    {
    }

    private BatchNode(BatchManager settings, int level, string name) => (this.settings, this.level, Name) = (settings, level, name);

    public string Tag => IsGroup ? "" : levels[level].Tag;

    /// <summary>The common value of all renderers below this node, such as the ids of their materials. Empty for the root and the groups.</summary>
    public string Name { get; }

    public Dictionary<string, BatchNode> Children { get; } = [];

    /// <summary>The renderers of a group, in the order of insertion.</summary>
    public List<MeshRenderer> Renderers { get; } = [];

    public bool IsGroup => level == levels.Length;

    public void Insert(MeshRenderer renderer)
    {
        if (IsGroup)
        {
            Renderers.Add(renderer);
            return;
        }

        string key = levels[level].GetKey(renderer, settings);
        if (!Children.TryGetValue(key, out var child)) Children.Add(key, child = new BatchNode(settings, level + 1, level + 1 == levels.Length ? "" : key));
        child.Insert(renderer);
    }

    public void Remove(MeshRenderer renderer)
    {
        if (IsGroup) Renderers.Remove(renderer);
        else Children.GetValueOrDefault(levels[level].GetKey(renderer, settings))?.Remove(renderer);
    }

    /// <summary>Returns a key for the renderer's grid cell, as "x_z". The four cells around the origin count as one.</summary>
    private static string GetCell(MeshRenderer renderer, BatchManager settings)
    {
        if (!settings.enableGridBatch) return "0_0";
        var position = renderer.Transform.Position;
        return $"{CellCenter(position.X, settings.batchGridWidth)}_{CellCenter(position.Z, settings.batchGridHeight)}";

        static int CellCenter(float at, int side) => side < 1 ? 0 : (int)MathF.Floor(at) is var whole ? whole - (whole % side) + (side / 2) : 0;
    }
}
