using KX.Core;
using KX.Entites;
using Scripting;

namespace KX.Manager;

/// <summary>Moves the damage numbers apart when an attacker hits the same target several times in quick succession.</summary>
public static class DamageNumberManager
{
    private static int cellNumber = 20;
    private static float collisionTime = 0.5f;
    private static int collisionX;
    private static int collisionY = 50;
    private static bool init;
    private static DamageNumberContainer container = new();

    static DamageNumberManager() => Facade.Over += static () => (init, container) = (false, new DamageNumberContainer());

    /// <summary>Loads the distances and the maximum pause between numbers from the hero's scripts, once.</summary>
    public static void Init()
    {
        if (init) return;
        init = true;
        using var wanted = EntityMainPlayer.p.OrNull()?.CallLua<LuaTable>("getDamageNumberConfig");
        if (wanted is null) return;
        cellNumber = wanted.Get("cellNumber", cellNumber);
        collisionTime = wanted.Get("collisionTime", collisionTime);
        collisionX = wanted.Get("collisionX", collisionX);
        collisionY = wanted.Get("collisionY", collisionY);
    }

    public static void AddItem(DamageNumberItem item)
    {
        Init();
        container.AddItem(item);
        CheckCollision(item);
    }

    public static void RmItem(DamageNumberItem item) => container.RmItem(item);

    /// <summary>
    /// Pushes older numbers away from a new one, as long as each appeared at most <see cref="collisionTime"/> seconds before the next.
    /// </summary>
    public static void CheckCollision(DamageNumberItem item)
    {
        if (container.GetItems(item) is not { } row) return;
        var newer = item;
        for (int i = row.Count - 2; i >= 0 && NeedCollision(newer, row[i]); i--)
        {
            newer = row[i];
            newer.offset += new Vector3(newer.animAdjust * collisionX, collisionY, 0);
        }
    }

    public static bool NeedCollision(DamageNumberItem newItem, DamageNumberItem oldItem) =>
        newItem != oldItem && newItem.playStartTime - oldItem.playStartTime is var gap && gap >= 0 && gap <= collisionTime;
}

/// <summary>The visible damage numbers that can push each other away, by attacker and target, in the order in which they appeared.</summary>
public class DamageNumberContainer
{
    private readonly Dictionary<(long Source, long Target), List<DamageNumberItem>> items = [];

    public void AddItem(DamageNumberItem? item)
    {
        if (!item) return;
        if (!items.TryGetValue((item!.sourceId, item.targetId), out var row)) items[(item.sourceId, item.targetId)] = row = [];
        row.Add(item);
    }

    public void RmItem(DamageNumberItem item)
    {
        if (GetItems(item) is { } row && row.Remove(item) && row.Count == 0) items.Remove((item.sourceId, item.targetId));
    }

    public List<DamageNumberItem>? GetItems(DamageNumberItem item) => items.GetValueOrDefault((item.sourceId, item.targetId));
}
