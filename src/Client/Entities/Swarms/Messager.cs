/*
 * Delivers messages by numeric id, synchronously, to callbacks in two tables. One holds a combined
 * delegate for each id, whose type the public Add, Remove and Broadcast methods fix and the
 * private generic ones check. The other holds a single client handler for each id and is consulted
 * only for messages with a table. A message that nobody listens to is dropped silently.
 */
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX;

/// <summary>An event bus between scripts and swarms. Each message has an id, and one type of content.</summary>
[Exposed]
public static class Messager
{
    private static readonly Dictionary<long, Delegate?> eventDic = [];

    /// <summary>The client's own handlers of script requests. <see cref="Clear"/> doesn't remove them.</summary>
    private static readonly Dictionary<long, Action<LuaTable>> served = [];

    /// <summary>
    /// Runs before the class is first used, so the subscription exists before any callback is
    /// stored. After Facade.Over, handlers must be registered again to receive messages.
    /// </summary>
    static Messager() => Facade.Over += static () =>
    {
        Clear();
        served.Clear();
    };

    // ---- Tables: requests of the scripts ---------------------------------------------------------------------

    [Exposed] public static void AddLuaTable(long id, Action<LuaTable> callback) => Add(id, callback);

    [Exposed] public static void RemoveLuaTable(long id, Action<LuaTable> callback) => Remove(id, callback);

    [Exposed]
    public static void BroadcastLuaTable(long id, LuaTable table)
    {
        // The client's handler runs first. Listeners are looked up only afterwards, so one that
        // the handler adds still gets this message.
        served.GetValueOrDefault(id)?.Invoke(table);
        if (Find<Action<LuaTable>>(id) is { } callback) callback(table);
    }

    /// <summary>
    /// Replaces an earlier handler of the same id, whereas Add combines callbacks.
    /// </summary>
    internal static void Serve(long id, Action<LuaTable> service) => served[id] = service;

    // ---- A monster has spawned -------------------------------------------------------------------------------

    [Exposed] public static void AddLuaMowData(long id, Action<LuaMowData> callback) => Add(id, callback);

    [Exposed] public static void RemoveLuaMowData(long id, Action<LuaMowData> callback) => Remove(id, callback);

    [Exposed]
    public static void BroadcastLuaMowData(long id, LuaMowData data)
    {
        if (Find<Action<LuaMowData>>(id) is { } callback) callback(data);
    }

    // ---- Actions of a monster, with its id -------------------------------------------------------------------

    [Exposed] public static void AddMeshAnimator(long id, Action<long> callback) => Add(id, callback);

    [Exposed] public static void RemoveMeshAnimator(long id, Action<long> callback) => Remove(id, callback);

    [Exposed]
    public static void BroadcastMeshAnimator(long id, long value)
    {
        if (Find<Action<long>>(id) is { } callback) callback(value);
    }

    [Exposed] public static void Clear() => eventDic.Clear();

    // ----------------------------------------------------------------------------------------------------------

    private static void Add<T>(long id, T callback) where T : Delegate
    {
        var known = eventDic.GetValueOrDefault(id);
        // The first callback fixes the type of its id. If 36 holds an Action of LuaMowData,
        // AddMeshAnimator with 36 only logs an error and changes nothing.
        if (known is null or T) eventDic[id] = Delegate.Combine(known, callback);
        else GameLog.LogError($"{id} 消息参数{known.GetType().Name}类型不一致, 应该为： {typeof(T).Name}\n");
    }

    private static void Remove<T>(long id, T callback) where T : Delegate
    {
        if (!eventDic.TryGetValue(id, out var known)) return;
        if (known is not T)
        {
            GameLog.LogError($"{id} 消息回调参数类型不一致，应该为：{typeof(T).Name}\n");
            return;
        }

        // Removes one occurrence, so a callback that was added twice stays once. When none is
        // left, the entry goes too, and the id can take another type.
        if (Delegate.Remove(known, callback) is { } left) eventDic[id] = left;
        else eventDic.Remove(id);
    }

    private static T? Find<T>(long id) where T : Delegate
    {
        if (!eventDic.TryGetValue(id, out var known)) return null;
        if (known is not T) GameLog.LogWarning($"Message LogError: {id} 消息的回调方法为空!\n");
        // Null on a type mismatch, so the broadcast is skipped after the warning.
        return known as T;
    }
}

/// <summary>The id and the game object of a new swarm monster, for scripts.</summary>
[Exposed]
public sealed class LuaMowData
{
    [Exposed]
    public LuaMowData()
    {
    }

    [Exposed] public long id { get; private set; }

    [Exposed] public GameObject? obj { get; private set; }

    /// <summary>
    /// Call it before broadcasting: until then id is 0 and obj is null.
    /// </summary>
    [Exposed] public void setup(long id, GameObject? obj) => (this.id, this.obj) = (id, obj);
}
