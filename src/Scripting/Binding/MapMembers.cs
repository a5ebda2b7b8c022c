namespace Scripting.Binding;

/// <summary>The members that C# dictionaries have in scripts: access by key, and <c>#</c> for the number of entries.</summary>
internal static unsafe class MapMembers<TKey, TValue> where TKey : notnull
{
    public static void Bind(TypeBinder type)
    {
        type.Indexer(&Get, &Set);
        type.Operator("__len", &Count);
    }

    private static int Get(LuaCall call) =>
        call.TryGet<TKey>(2, out var key) && call.Self<IDictionary<TKey, TValue>>().TryGetValue(key, out var value)
            ? call.ReturnAny(value)
            : call.Return((object?)null);

    private static int Set(LuaCall call)
    {
        var map = call.Self<IDictionary<TKey, TValue>>();
        if (call.IsMissing(3)) map.Remove(call.Get<TKey>(2));
        else map[call.Get<TKey>(2)] = call.Get<TValue>(3);
        return 0;
    }

    private static int Count(LuaCall call) => call.Return((long)call.Self<IDictionary<TKey, TValue>>().Count);
}
