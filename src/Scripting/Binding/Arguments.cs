/*
 * Turns the values on a script's Lua stack into C# values for LuaCall, whose argument methods
 * forward here. Long and Double first look straight into the call frame and fall back to Lua's own
 * conversions, while most other types go through Reader, with Get<T> as the general route. Nil
 * becomes null where the wanted type allows it. Anything else that doesn't fit throws an exception
 * from ArgumentErrors that names the place, and Entries turns it into a Lua error after the C#
 * frame has returned.
 */
using System.Collections;
using System.Runtime.CompilerServices;
using Scripting.Native;

namespace Scripting.Binding;

/// <summary>Reads and converts the arguments of a call from a script. An argument that doesn't fit raises an error in the script.</summary>
internal static unsafe class Arguments
{
    /// <summary>
    /// Nil ends in an error here: Get finds that default(bool) is not null.
    /// </summary>
    public static bool Bool(nint lua, int place) =>
        Lua.TypeOf(lua, place) == LuaType.Boolean ? Lua.ToBoolean(lua, place) != 0 : Get<bool>(lua, place);

    public static int Int(nint lua, int place)
    {
        long value = Long(lua, place);
        // The cast keeps only the low 32 bits, so a value out of range no longer equals itself:
        // 4294967297 becomes 1 and is refused instead of being cut short.
        return value == (int)value ? (int)value : throw ArgumentErrors.Mismatch(lua, place, "a 32-bit integer");
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static long Long(nint lua, int place) =>
        Frame.IsKnown && Frame.TryArgument(lua, place, Frame.Tag.Integer, out var argument) ? argument->Integer : OtherLong(lua, place);

    /// <summary>Reads a numeric argument. NaN is refused, since it would spread through all that is calculated from it.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static double Double(nint lua, int place)
    {
        if (!Frame.IsKnown) return OtherDouble(lua, place);
        // A NaN fails this test and the integer test below, and so reaches OtherDouble, which
        // throws.
        if (Frame.TryArgument(lua, place, Frame.Tag.Float, out var argument) && !double.IsNaN(argument->Number)) return argument->Number;
        return Frame.TryArgument(lua, place, Frame.Tag.Integer, out argument) ? argument->Integer : OtherDouble(lua, place);
    }

    /// <summary>
    /// A missing argument has a type below Nil and gives null as nil does. Numbers are formatted by
    /// C#, not by Lua.
    /// </summary>
    public static string? Text(nint lua, int place) => Lua.TypeOf(lua, place) switch
    {
        LuaType.Text => Texts.Get(lua, place),
        <= LuaType.Nil => null,
        LuaType.Number => Any(lua, place)!.ToString(),
        _ => throw ArgumentErrors.Mismatch(lua, place, "a string"),
    };

    /// <summary>
    /// Unlike Text, this refuses numbers and nil, so a caller with an optional argument must test
    /// for nil first, as LuaCall.ByteArray does.
    /// </summary>
    public static ReadOnlySpan<byte> Bytes(nint lua, int place) =>
        Lua.TypeOf(lua, place) == LuaType.Text ? Texts.View(lua, place) : throw ArgumentErrors.Mismatch(lua, place, "a string");

    public static object? Any(nint lua, int place) => Reader.Get(LuaState.Of(lua), lua, place);

    /// <summary>Converts other representations of an integer, such as a string with a number: the slow path.</summary>
    private static long OtherLong(nint lua, int place)
    {
        int isInteger;
        // A failed conversion also returns 0, so only the flag tells it from a real 0.
        long value = Lua.ToInteger(lua, place, &isInteger);
        return isInteger != 0 ? value : throw ArgumentErrors.Mismatch(lua, place, "an integer");
    }

    private static double OtherDouble(nint lua, int place)
    {
        int isNumber;
        double value = Lua.ToNumber(lua, place, &isNumber);
        return isNumber != 0 && !double.IsNaN(value) ? value : throw ArgumentErrors.Mismatch(lua, place, "a number");
    }

    public static T? OtherObject<T>(nint lua, int place) where T : class => Any(lua, place) switch
    {
        null => null,
        T fitting => fitting,
        _ => throw ArgumentErrors.Mismatch(lua, place, "a " + typeof(T).Name),
    };

    public static T Get<T>(nint lua, int place)
    {
        if (Reader.TryRead(LuaState.Of(lua), lua, place, out T? value)) return value!;
        var handle = Handle.At(lua, place);
        // Without a handle, nil or a missing argument counts as nothing; with one, a handle whose
        // object is gone does. Either gives null for a class or int?, but an error for int.
        bool isNothing = handle == null ? Lua.TypeOf(lua, place) <= LuaType.Nil : handle->IsGone;
        return default(T) is null && isNothing ? default! : throw ArgumentErrors.Mismatch(lua, place, "a " + typeof(T).Name);
    }

    public static TItems? Items<TItems, T>(nint lua, int place) where TItems : class
    {
        if (Lua.TypeOf(lua, place) != LuaType.Table) return OtherItems<TItems, T>(lua, place);
        var items = Reader.ReadArray<T>(LuaState.Of(lua), lua, place, isArgument: true);
        // TItems must accept an array or a List<T>; for any other type the cast throws.
        return items as TItems ?? (TItems)(object)new List<T>(items);
    }

    /// <summary>Converts an argument that is no table. A collection of the wanted type is returned as it is, any other as a copy.</summary>
    private static TItems? OtherItems<TItems, T>(nint lua, int place) where TItems : class
    {
        // Nil and values that are no collection of T also leave here: OtherObject returns null for
        // the first and throws for the second.
        if (Any(lua, place) is not IEnumerable<T> others || others is TItems) return OtherObject<TItems>(lua, place);
        T[] items = [.. others];
        return items as TItems ?? (TItems)(object)new List<T>(items);
    }

    public static Dictionary<TKey, TValue>? Map<TKey, TValue>(nint lua, int place) where TKey : notnull => Lua.TypeOf(lua, place) == LuaType.Table
        ? Reader.ReadMap<TKey, TValue>(LuaState.Of(lua), lua, place)
        : OtherObject<Dictionary<TKey, TValue>>(lua, place);

    public static IEnumerator? Steps(nint lua, int place) =>
        Lua.TypeOf(lua, place) == LuaType.Function ? new ScriptRoutine(Get<LuaFunction>(lua, place)) : OtherObject<IEnumerator>(lua, place);

    public static T[] Rest<T>(nint lua, int place)
    {
        // Both ends count: with 5 values on the stack, place 3 gives 3 elements and place 6 gives
        // none.
        int count = Lua.Top(lua) - place + 1;
        if (count <= 0) return [];
        var rest = new T[count];
        for (int i = 0; i < count; i++) rest[i] = Get<T>(lua, place + i);
        return rest;
    }

    public static bool IsWholeNumber(nint lua, int place)
    {
        int isInteger;
        Lua.ToInteger(lua, place, &isInteger);
        // ToInteger also accepts a string such as "3", so the type is tested too. The float 3.0
        // passes, 3.5 doesn't.
        return isInteger != 0 && Lua.TypeOf(lua, place) == LuaType.Number;
    }

    public static bool Is<T>(nint lua, int place)
    {
        // A destroyed object still selects the overload by its type. A released one fits any type.
        var handle = Handle.At(lua, place);
        if (handle != null && handle->Kind == 0 && default(T) is null) return handle->Target is null or T;
        // A function is judged by T alone, so that testing an overload creates no delegate.
        return Lua.TypeOf(lua, place) switch
        {
            LuaType.Nil => default(T) is null,
            LuaType.Function => typeof(T) == typeof(LuaFunction) || typeof(T).IsSubclassOf(typeof(Delegate)),
            _ => Reader.TryRead<T>(LuaState.Of(lua), lua, place, out _),
        };
    }
}
