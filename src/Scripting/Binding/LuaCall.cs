using System.Runtime.CompilerServices;
using Scripting.Native;

namespace Scripting.Binding;

/// <summary>A call from a script, as the generated bindings see it: arguments by place, from 1 on, and one result or none.</summary>
/// <remarks>An exception thrown here becomes a Lua error at the place of the call.</remarks>
public readonly unsafe ref struct LuaCall
{
    private readonly nint lua;

    internal LuaCall(nint lua) => this.lua = lua;

    internal nint Stack => lua;

    public int Count => Lua.Top(lua);

    private LuaState State => LuaState.Of(lua);

    // ---- Arguments -------------------------------------------------------------------------------------------

    /// <summary>The object whose member is used.</summary>
    public object Self => (Lua.TypeOf(lua, 1) == LuaType.UserData ? Object(1) : null) ?? throw NoSelf();

    /// <summary>An object, or null for nil and for one that is destroyed.</summary>
    public object? Object(int index)
    {
        var type = Lua.TypeOf(lua, index);
        if (type == LuaType.UserData)
        {
            var handle = (Handle*)Lua.ToUserData(lua, index);
            if (handle->Kind == 0) return State.Objects.Get(handle->Slot);
        }

        return type <= LuaType.Nil ? null : Any(index);
    }

    /// <summary>The struct whose member is used, where it lies: writing to it changes the script's value.</summary>
    public ref T Struct<T>() where T : struct
    {
        if (Lua.TypeOf(lua, 1) == LuaType.UserData)
        {
            var handle = (Handle*)Lua.ToUserData(lua, 1);
            if (handle->Kind == 0 && State.Objects.Get(handle->Slot) is T) return ref Unsafe.Unbox<T>(State.Objects.Get(handle->Slot)!);
            if (!RuntimeHelpers.IsReferenceOrContainsReferences<T>() && handle->Kind == StructType<T>.Instance.Number)
                return ref Unsafe.AsRef<T>(handle + 1);
        }

        throw NoSelf();
    }

    public bool Bool(int index) => Lua.TypeOf(lua, index) == LuaType.Boolean ? Lua.ToBoolean(lua, index) != 0 : Get<bool>(index);

    public int Int(int index)
    {
        long value = Long(index);
        return value == (int)value ? (int)value : throw Mismatch(index, "a whole number of 32 bits");
    }

    public long Long(int index)
    {
        int isInteger;
        long value = Lua.ToInteger(lua, index, &isInteger);
        return isInteger != 0 ? value : throw Mismatch(index, "a whole number");
    }

    public float Float(int index) => (float)Double(index);

    public double Double(int index)
    {
        int isNumber;
        double value = Lua.ToNumber(lua, index, &isNumber);
        return isNumber != 0 ? value : throw Mismatch(index, "a number");
    }

    public string? Text(int index) => Lua.TypeOf(lua, index) switch
    {
        LuaType.Text => Texts.Get(lua, index),
        <= LuaType.Nil => null,
        LuaType.Number => Any(index)!.ToString(),
        _ => throw Mismatch(index, "a text"),
    };

    /// <summary>A binary string where it lies in Lua, good until the call ends.</summary>
    public ReadOnlySpan<byte> Bytes(int index) =>
        Lua.TypeOf(lua, index) == LuaType.Text ? Texts.View(lua, index) : throw Mismatch(index, "a string");

    public byte[]? ByteArray(int index) => IsMissing(index) ? null : Bytes(index).ToArray();

    /// <summary>Any value, as the type that fits it best.</summary>
    public object? Any(int index) => Reader.Get(State, lua, index);

    /// <summary>A value of any other type. Nil is the default of those that can be null.</summary>
    public T Get<T>(int index)
    {
        if (Reader.TryRead(State, lua, index, out T? value)) return value!;
        return default(T) is null && Lua.TypeOf(lua, index) <= LuaType.Nil ? default! : throw Mismatch(index, typeof(T).Name);
    }

    /// <summary>All arguments from a place on.</summary>
    public T[] Rest<T>(int index)
    {
        if (Count < index) return [];
        var rest = new T[Count - index + 1];
        for (int i = 0; i < rest.Length; i++) rest[i] = Get<T>(index + i);
        return rest;
    }

    /// <summary>True when an optional argument was left out or is nil.</summary>
    public bool IsMissing(int index) => Lua.TypeOf(lua, index) <= LuaType.Nil;

    // ---- What an argument could be: the choice between overloads ---------------------------------------------

    public bool Has(int least, int most) => Count >= least && Count <= most;

    public bool IsNumber(int index) => Lua.TypeOf(lua, index) == LuaType.Number;

    public bool IsWholeNumber(int index)
    {
        int isInteger;
        Lua.ToInteger(lua, index, &isInteger);
        return isInteger != 0 && IsNumber(index);
    }

    public bool IsText(int index) => Lua.TypeOf(lua, index) is LuaType.Text or LuaType.Nil;

    public bool Is<T>(int index) => Lua.TypeOf(lua, index) switch
    {
        LuaType.Nil => default(T) is null,
        LuaType.Function => typeof(T) == typeof(LuaFunction) || typeof(T).IsSubclassOf(typeof(Delegate)),
        _ => Reader.TryRead<T>(State, lua, index, out _),
    };

    // ---- Results: each says how many there are ---------------------------------------------------------------

    public int Return() => 0;

    public int Return(bool value)
    {
        Lua.PushBoolean(lua, value ? 1 : 0);
        return 1;
    }

    public int Return(long value)
    {
        Lua.PushInteger(lua, value);
        return 1;
    }

    public int Return(double value)
    {
        Lua.PushNumber(lua, value);
        return 1;
    }

    public int ReturnAddress(nint value)
    {
        Lua.PushPointer(lua, (void*)value);
        return 1;
    }

    public int Return(string? value)
    {
        Texts.Push(lua, value);
        return 1;
    }

    public int Return(object? value)
    {
        State.Objects.Push(lua, value);
        return 1;
    }

    public int ReturnStruct<T>(T value) where T : struct
    {
        if (RuntimeHelpers.IsReferenceOrContainsReferences<T>()) State.Objects.Push(lua, value);
        else StructType<T>.Instance.Push(State, lua, value);
        return 1;
    }

    // ---- Mistakes --------------------------------------------------------------------------------------------

    /// <summary>For a group of overloads of which none takes what was passed.</summary>
    public Exception NoOverload(int firstPlace)
    {
        var given = new List<string>();
        for (int i = firstPlace; i <= Count; i++) given.Add(Describe(i));
        return new LuaArgumentException(0, $"no form of this takes ({string.Join(", ", given)})");
    }

    private LuaArgumentException NoSelf() => new(0, Lua.TypeOf(lua, 1) == LuaType.UserData
        ? "the object is destroyed"
        : "the object is missing: methods are called with a colon, as in 'thing:Act()'");

    private LuaArgumentException Mismatch(int index, string expected) => new(index, $"should be {expected}, not {Describe(index)}");

    private string Describe(int index) => Any(index) switch
    {
        null => "nil",
        string text => $"\"{text}\"",
        LuaTable => "a table",
        LuaFunction => "a function",
        var other => $"{other} ({other.GetType().Name})",
    };
}
