/*
 * Leaves one result on the Lua stack, or copies a C# collection into an existing Lua table.
 * Numbers and booleans are written straight into the stack frame while Frame.IsKnown, otherwise
 * through the Lua API. The Update methods do nothing without a collection or a table, and leave
 * the stack at its old height.
 */
using System.Runtime.CompilerServices;
using Scripting.Native;

namespace Scripting.Binding;

/// <summary>Pushes results for a script. Each Push method returns 1, the number of results.</summary>
internal static unsafe class Results
{
    public static int Push(nint lua, bool value)
    {
        // The tag alone carries a boolean, so no payload is written after it.
        if (Frame.IsKnown) Frame.Push(lua, value ? Frame.Tag.True : Frame.Tag.False);
        else Lua.PushBoolean(lua, value ? 1 : 0);
        return 1;
    }

    public static int Push(nint lua, long value)
    {
        if (Frame.IsKnown) Frame.Push(lua, Frame.Tag.Integer)->Integer = value;
        else Lua.PushInteger(lua, value);
        return 1;
    }

    public static int Push(nint lua, double value)
    {
        if (Frame.IsKnown) Frame.Push(lua, Frame.Tag.Float)->Number = value;
        else Lua.PushNumber(lua, value);
        return 1;
    }

    public static int Push(nint lua, string? value)
    {
        Texts.Push(lua, value);
        return 1;
    }

    public static int Push(nint lua, object? value)
    {
        LuaState.Of(lua).Objects.Push(lua, value);
        return 1;
    }

    public static int PushAddress(nint lua, nint value)
    {
        Lua.PushPointer(lua, (void*)value);
        return 1;
    }

    public static int PushStruct<T>(nint lua, T value) where T : struct
    {
        // A struct that holds references, such as a string field, can't live as raw bytes in Lua's
        // memory, where C#'s garbage collector doesn't look.
        if (RuntimeHelpers.IsReferenceOrContainsReferences<T>()) LuaState.Of(lua).Objects.Push(lua, value);
        else StructType<T>.Instance.Push(LuaState.Of(lua), lua, value);
        return 1;
    }

    public static int PushAny<T>(nint lua, T value)
    {
        LuaValue.From(value).Push(LuaState.Of(lua), lua);
        return 1;
    }

    public static int PushArgument(nint lua, int place)
    {
        Lua.PushValue(lua, place);
        return 1;
    }

    /// <summary>Pushes the method whose name was passed to an indexer; nil if there is none.</summary>
    public static int PushMethod(nint lua)
    {
        Lua.PushValue(lua, 2);
        // The second upvalue of an indexer is the method table.
        Lua.RawGet(lua, Lua.Upvalue(2));
        return 1;
    }

    public static void Update<TKey, TValue>(nint lua, int place, Dictionary<TKey, TValue>? map) where TKey : notnull
    {
        if (map is null || Lua.TypeOf(lua, place) != LuaType.Table) return;
        foreach (var (key, value) in map)
        {
            // These pushes move the top, so place must be an absolute index. RawSet takes key and
            // value off the stack; a rejected pair has to be popped.
            PushAny(lua, key);
            PushAny(lua, value);
            if (Fields.IsKey(lua, Lua.Top(lua) - 1)) Lua.RawSet(lua, place);
            else Lua.Pop(lua, 2);
        }
    }

    public static void Update<T>(nint lua, int place, IList<T>? items)
    {
        if (items is null || Lua.TypeOf(lua, place) != LuaType.Table) return;
        int length = (int)Lua.RawLength(lua, place);
        // Runs to the greater length to clear leftovers: with 3 items and a table of 5, indices 4
        // and 5 become nil.
        for (int i = 0; i < Math.Max(items.Count, length); i++)
        {
            if (i < items.Count) PushAny(lua, items[i]);
            else Lua.PushNil(lua);
            Lua.RawSetAt(lua, place, i + 1);
        }
    }
}
