using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Scripting.Binding;

namespace Scripting.Native;

/// <summary>Converts values on the Lua stack to C# types.</summary>
internal static unsafe class Reader
{
    /// <summary>Converts a value to a C# type. Returns false when it is nil or can't be converted.</summary>
    public static bool TryRead<T>(LuaState state, nint lua, int index, [MaybeNullWhen(false)] out T value)
    {
        value = default;
        var type = Lua.TypeOf(lua, index);
        if (type <= LuaType.Nil) return false;

        if (typeof(T) == typeof(bool)) return TryFlag(lua, index, type, out Unsafe.As<T?, bool>(ref value));
        if (typeof(T) == typeof(float))
        {
            bool found = TryNumber(lua, index, type, out double number);
            Unsafe.As<T?, float>(ref value) = (float)number;
            return found;
        }

        if (typeof(T) == typeof(double)) return TryNumber(lua, index, type, out Unsafe.As<T?, double>(ref value));
        if (typeof(T) == typeof(nint)) return TryAddress(lua, index, type, out Unsafe.As<T?, nint>(ref value));
        if (typeof(T).IsPrimitive || typeof(T).IsEnum) return TryInteger(lua, index, type, out long integer) && Integers.TryNarrow(integer, out value);
        if (typeof(T).IsValueType && Nullable.GetUnderlyingType(typeof(T)) is null) return TryStruct(lua, index, type, out value);
        return TryObject(state, lua, index, type, out value);
    }

    public static bool TryFlag(nint lua, int index, LuaType type, out bool value)
    {
        value = type == LuaType.Number ? Lua.ToNumber(lua, index, null) != 0 : Lua.ToBoolean(lua, index) != 0;
        return type is LuaType.Boolean or LuaType.Number;
    }

    public static bool TryNumber(nint lua, int index, LuaType type, out double value)
    {
        int isNumber = 1;
        value = type == LuaType.Boolean ? Lua.ToBoolean(lua, index) : Lua.ToNumber(lua, index, &isNumber);
        if (!double.IsNaN(value)) return isNumber != 0;
        value = 0;
        return false;
    }

    /// <summary>Reads an integer. Truncates a number with a fraction. Returns false when the value can't be converted.</summary>
    public static bool TryInteger(nint lua, int index, LuaType type, out long value)
    {
        int isInteger;
        value = Lua.ToInteger(lua, index, &isInteger);
        if (isInteger != 0) return true;
        if (!TryNumber(lua, index, type, out double number) || !(Math.Abs(number) < long.MaxValue)) return false;
        value = (long)number;
        return true;
    }

    private static bool TryAddress(nint lua, int index, LuaType type, out nint value)
    {
        value = type == LuaType.Pointer ? (nint)Lua.ToUserData(lua, index) : 0;
        return type == LuaType.Pointer;
    }

    /// <summary>
    /// Reads a struct; a vector, rotation or colour also from a table like { 1, 2, 3 }. Refuses those with an infinite component or NaN, since no
    /// position or direction can have one.
    /// </summary>
    public static bool TryStruct<T>(nint lua, int index, LuaType type, [MaybeNullWhen(false)] out T value)
    {
        if (type == LuaType.UserData)
        {
            var handle = (Handle*)Lua.ToUserData(lua, index);
            if (handle->Kind == 0)
            {
                value = handle->Target is T boxed ? boxed : default;
                return value is not null && IsFinite(ref value);
            }

            if (!RuntimeHelpers.IsReferenceOrContainsReferences<T>() && handle->Kind == StructType<T>.Instance.Number)
            {
                value = Unsafe.Read<T>(handle->Data);
                if (IsFinite(ref value)) return true;
            }
        }

        value = default;
        if (type != LuaType.Table || RuntimeHelpers.IsReferenceOrContainsReferences<T>() || !StructType<T>.IsListOfFloats) return false;

        var floats = MemoryMarshal.CreateSpan(ref Unsafe.As<T, float>(ref value!), Unsafe.SizeOf<T>() / sizeof(float));
        int given = ReadFloats(lua, index, floats);
        // A colour without alpha is opaque.
        if (typeof(T) == typeof(Color) && given == 3) floats[given++] = 1;
        return given == floats.Length && IsFinite(ref value);
    }

    /// <summary>Whether all components of a vector, rotation or colour are finite; true for other types.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static bool IsFinite<T>(ref T value)
    {
        // Zero times infinity or NaN is NaN. This test is faster than a loop over the components.
        if (typeof(T) == typeof(Vector3)) return Vector3.Dot(Unsafe.As<T, Vector3>(ref value), Vector3.Zero) == 0;
        if (typeof(T) == typeof(Vector2)) return Vector2.Dot(Unsafe.As<T, Vector2>(ref value), Vector2.Zero) == 0;
        return !StructType<T>.IsListOfFloats || Vector4.Dot(Unsafe.As<T, Vector4>(ref value), Vector4.Zero) == 0;
    }

    /// <summary>Fills a span from a Lua list, up to the first element that is no number. Returns how many numbers it has read.</summary>
    private static int ReadFloats(nint lua, int index, Span<float> floats)
    {
        index = Lua.Absolute(lua, index);
        for (int i = 0; i < floats.Length; i++)
        {
            int isNumber;
            Lua.RawGetAt(lua, index, i + 1);
            floats[i] = (float)Lua.ToNumber(lua, -1, &isNumber);
            Lua.Pop(lua, 1);
            if (isNumber == 0) return i;
        }

        return floats.Length;
    }

    private static bool TryObject<T>(LuaState state, nint lua, int index, LuaType type, [MaybeNullWhen(false)] out T value)
    {
        if (type == LuaType.Function && typeof(T).IsSubclassOf(typeof(Delegate)))
        {
            value = state.References.Get<LuaFunction>(lua, index).As<T>();
            return true;
        }

        object? found = typeof(T) == typeof(byte[]) && type == LuaType.Text ? Texts.View(lua, index).ToArray()
            : typeof(T) == typeof(Type) ? state.Types.GetClass(lua, index) ?? Get(state, lua, index)
            : typeof(T).IsArray && type == LuaType.Table ? ReadArray(state, lua, index, typeof(T))
            : Get(state, lua, index);
        if (type == LuaType.Number && typeof(T) == typeof(string)) found = found!.ToString();
        value = found is T fitting ? fitting : default;
        return value is not null;
    }

    /// <summary>Returns a value as the C# type that fits it best: integers as long, other numbers as double, tables and functions as references.</summary>
    public static object? Get(LuaState state, nint lua, int index)
    {
        switch (Lua.TypeOf(lua, index))
        {
            case LuaType.Boolean: return Lua.ToBoolean(lua, index) != 0;
            case LuaType.Number when Lua.IsInteger(lua, index) != 0: return Lua.ToInteger(lua, index, null);
            case LuaType.Number: return Lua.ToNumber(lua, index, null);
            case LuaType.Text: return Texts.Get(lua, index);
            case LuaType.Pointer: return (nint)Lua.ToUserData(lua, index);
            case LuaType.Table: return state.References.Get<LuaTable>(lua, index);
            case LuaType.Function: return state.References.Get<LuaFunction>(lua, index);
            case LuaType.UserData:
                var handle = (Handle*)Lua.ToUserData(lua, index);
                if (handle->Kind != 0) return StructType.Get(handle->Kind).Box(handle->Data);
                return handle->Target is EngineObject { IsDestroyed: true } ? null : handle->Target;
            default: return null;
        }
    }

    private static Array? ReadArray(LuaState state, nint lua, int index, Type type)
    {
        if (type == typeof(float[])) return ReadArray<float>(state, lua, index);
        if (type == typeof(int[])) return ReadArray<int>(state, lua, index);
        if (type == typeof(long[])) return ReadArray<long>(state, lua, index);
        if (type == typeof(string[])) return ReadArray<string>(state, lua, index);
        return type == typeof(object[]) ? ReadArray<object>(state, lua, index) : null;
    }

    /// <summary>Reads the elements 1 to n of a table. Elements that can't be converted keep their default.</summary>
    /// <param name="isArgument">Whether the table is an argument. In an array of strings, such an element then raises an error.</param>
    public static T[] ReadArray<T>(LuaState state, nint lua, int index, bool isArgument = false)
    {
        index = Lua.Absolute(lua, index);
        var array = new T[Lua.RawLength(lua, index)];
        for (int i = 0; i < array.Length; i++)
        {
            Lua.RawGetAt(lua, index, i + 1);
            if (TryRead(state, lua, -1, out T? element)) array[i] = element!;
            else if (isArgument) ArgumentErrors.RefuseInTable<T>(lua, index);
            Lua.Pop(lua, 1);
        }

        return array;
    }

    public static Dictionary<TKey, TValue> ReadMap<TKey, TValue>(LuaState state, nint lua, int index) where TKey : notnull
    {
        var map = new Dictionary<TKey, TValue>();
        index = Lua.Absolute(lua, index);
        Lua.PushNil(lua);
        while (Lua.Next(lua, index) != 0)
        {
            if (!TryRead(state, lua, -1, out TValue? value)) ArgumentErrors.RefuseInTable<TValue>(lua, index);
            else if (TryRead(state, lua, -2, out TKey? key)) map[key!] = value!;
            Lua.Pop(lua, 1);
        }

        return map;
    }
}
