using Addons.Pooling;
using Engine.Gui;
using Framework;
using KX.Core;

namespace KX.DevTools;

/// <summary>
/// The contents of the object pools, by template, and a button that frees unused objects. <see cref="SpawnPool"/> keeps those of templates in use.
/// </summary>
public sealed class DebugPoolPanel : DebugPanel
{
    /// <summary>A row of the table: the pooled objects of one template.</summary>
    /// <param name="Spawned">The number of objects in use; null if the pool doesn't count them.</param>
    /// <param name="Waiting">The number of unused objects that are kept for reuse.</param>
    private sealed record Line(string Name, string Pool, int? Spawned, int Waiting);

    private readonly Table<Line> table = new(
        Column<Line>.Text("Name", static line => line.Name),
        Column<Line>.Text("Pool", static line => line.Pool, 200),
        Column<Line>.Numbers("Spawned", static line => line.Spawned ?? 0, static line => $"{line.Spawned}"),
        Column<Line>.Numbers("Despawned", static line => line.Waiting))
    {
        SortedBy = 3,
    };

    public override void OnGUI()
    {
        if (Immediate.Button("Clear Pools", height: DebugStyles.ButtonHeight))
        {
            Facade.GetManager<SpawnPool>().OrNull()?.ClearUnusedPrefabPool();
            ResourceManager.ClearPools();
        }

        table.Draw(Lines);
    }

    private static IEnumerable<Line> Lines()
    {
        foreach (var (name, pool) in ResourceManager.pools)
            foreach (var (path, waiting) in pool.name2Requests) yield return new Line(path, name, null, waiting.Count);
        if (Facade.GetManager<SpawnPool>().OrNull() is not { } spawnPool) yield break;
        foreach (var (path, spawned, waiting) in spawnPool.Templates) yield return new Line(path, nameof(SpawnPool), spawned, waiting);
    }
}
