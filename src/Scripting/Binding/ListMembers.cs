namespace Scripting.Binding;

/// <summary>The members that C# lists and arrays have in scripts: <c>#list</c>, <c>list[i]</c> from 1 on, <c>ipairs(list)</c>, and a few methods.</summary>
internal static unsafe class ListMembers<T>
{
    public static void Bind(TypeBinder type)
    {
        type.Indexer(&Get, &Set);
        type.Operator("__len", &Count);
        type.Method("Add", &Add);
        type.Method("Insert", &Insert);
        type.Method("Remove", &Remove);
        type.Method("RemoveAt", &RemoveAt);
        type.Method("Contains", &Contains);
        type.Method("Clear", &Clear);
    }

    /// <summary>Returns the element at an index from 1 on, or a method by its name. An index outside the list gives nil, which ends ipairs.</summary>
    private static int Get(LuaCall call)
    {
        if (!call.IsNumber(2)) return call.ReturnMethod();
        var list = call.Self<IList<T>>();
        int index = call.Int(2) - 1;
        return (uint)index < (uint)list.Count ? call.ReturnAny(list[index]) : call.Return((object?)null);
    }

    private static int Set(LuaCall call)
    {
        var list = call.Self<IList<T>>();
        int index = call.Int(2) - 1;
        if (index == list.Count && list is not T[]) list.Add(call.Get<T>(3));
        else list[index] = call.Get<T>(3);
        return 0;
    }

    private static int Count(LuaCall call) => call.Return((long)call.Self<IList<T>>().Count);

    private static int Add(LuaCall call)
    {
        call.Self<IList<T>>().Add(call.Get<T>(2));
        return 0;
    }

    private static int Insert(LuaCall call)
    {
        call.Self<IList<T>>().Insert(call.Int(2) - 1, call.Get<T>(3));
        return 0;
    }

    private static int Remove(LuaCall call) => call.Return(call.Self<IList<T>>().Remove(call.Get<T>(2)));

    private static int RemoveAt(LuaCall call)
    {
        call.Self<IList<T>>().RemoveAt(call.Int(2) - 1);
        return 0;
    }

    private static int Contains(LuaCall call) => call.Return(call.Self<IList<T>>().Contains(call.Get<T>(2)));

    private static int Clear(LuaCall call)
    {
        call.Self<IList<T>>().Clear();
        return 0;
    }
}
