using Engine.Gui;
using KX.Core;
using KX.Manager;
using Scripting;

namespace KX.DevTools;

/// <summary>The C# objects that scripts refer to, counted by name and type. A count that keeps growing may be a memory leak.</summary>
public sealed class DebugObjectTransferPanel : DebugPanel
{
    /// <summary>A row of the table: the objects with one name and type that scripts refer to.</summary>
    /// <param name="Objects">The number of slots in the scripts' object table for objects with this name and type.</param>
    /// <param name="Held">The number of different objects in these slots.</param>
    private sealed record ObjectInfo(string Name, string Type, int Objects, int Held);

    private readonly Table<ObjectInfo> table = new(
        Column<ObjectInfo>.Text("Name", static info => info.Name),
        Column<ObjectInfo>.Text("Type", static info => info.Type, 200),
        Column<ObjectInfo>.Numbers("Objects", static info => info.Objects),
        Column<ObjectInfo>.Numbers("BackMap", static info => info.Held))
    {
        SortedBy = 2,
    };

    public override void OnGUI()
    {
        if (Facade.GetManager<LuaManager>().OrNull()?.Objects is not { } objects) return;
        Immediate.Label($"<b>Objects Count:{objects.Count}</b>  <b>ObjectsBackMap Count:{objects.Held.Count}</b>");
        table.Draw(() => CollectObjects(objects));
    }

    private static IEnumerable<ObjectInfo> CollectObjects(LuaObjects objects)
    {
        var held = objects.Held.Keys.CountBy(GetKey).ToDictionary();
        return Enumerable.Range(1, objects.Count - 1).Select(slot => objects[slot]).CountBy(GetKey)
            .Select(group => new ObjectInfo(group.Key.Name, group.Key.Type, group.Value, held.GetValueOrDefault(group.Key)));
    }

    private static (string Name, string Type) GetKey(object? held) => held switch
    {
        null => ("null", "null"),
        EngineObject { IsDestroyed: true } gone => ($"{gone.GetType().Name}(Destroyed)", gone.GetType().Name),
        EngineObject living => (living.Name, living.GetType().Name),
        _ => (held.GetType().Name, held.GetType().Name),
    };
}
