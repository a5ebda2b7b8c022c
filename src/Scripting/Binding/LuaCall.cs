using System.Collections;
using System.Runtime.CompilerServices;
using Scripting.Native;

namespace Scripting.Binding;

/// <summary>A call from a script, as the generated bindings see it: arguments by place, from 1 on, and one result or none.</summary>
/// <remarks>An exception thrown here becomes a Lua error at the place of the call.</remarks>
public readonly unsafe ref struct LuaCall
{
    private readonly nint lua;
    private readonly Handle* self;

    /// <param name="lua">The thread of Lua that calls.</param>
    /// <param name="self">The object or struct whose member is used; null for anything else.</param>
    internal LuaCall(nint lua, Handle* self)
    {
        this.lua = lua;
        this.self = self;
    }

    internal nint Stack => lua;

    public int Count => Lua.Top(lua);

    private LuaState State => LuaState.Of(lua);

    // ---- Arguments -------------------------------------------------------------------------------------------

    /// <summary>The object whose member is used.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T Self<T>() where T : class
    {
        return self != null && self->Kind == 0 && self->Target is T target ? target : throw NoSelf();
    }

    /// <summary>The same for an object that may be destroyed.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T LivingSelf<T>() where T : EngineObject
    {
        var target = Self<T>();
        return target.IsDestroyed ? throw NoSelf() : target;
    }

    /// <summary>The struct whose member is used, where it lies: writing to it changes the script's value.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public ref T StructSelf<T>() where T : struct
    {
        if (!RuntimeHelpers.IsReferenceOrContainsReferences<T>() && self != null && self->Kind == StructType<T>.Instance.Number)
            return ref Unsafe.AsRef<T>(self->Data);
        if (self != null && self->Kind == 0 && self->Target is T) return ref Unsafe.Unbox<T>(self->Target!);
        throw NoSelf();
    }

    /// <summary>An object, or null for nil.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T? Object<T>(int index) where T : class
    {
        var handle = HandleAt(lua, index);
        return handle != null && handle->Kind == 0 && handle->Target is T target ? target : OtherObject<T>(index);
    }

    public bool Bool(int index) => Lua.TypeOf(lua, index) == LuaType.Boolean ? Lua.ToBoolean(lua, index) != 0 : Get<bool>(index);

    public int Int(int index)
    {
        long value = Long(index);
        return value == (int)value ? (int)value : throw Mismatch(index, "a whole number of 32 bits");
    }

    public long Long(int index)
    {
        if (Frame.IsKnown && Frame.Argument(lua, index, Frame.Tag.Integer) is var argument && argument != null) return argument->Integer;
        int isInteger;
        long value = Lua.ToInteger(lua, index, &isInteger);
        return isInteger != 0 ? value : throw Mismatch(index, "a whole number");
    }

    public float Float(int index) => (float)Double(index);

    public double Double(int index)
    {
        if (Frame.IsKnown)
        {
            var argument = Frame.Argument(lua, index, Frame.Tag.Float);
            if (argument != null) return argument->Number;
            argument = Frame.Argument(lua, index, Frame.Tag.Integer);
            if (argument != null) return argument->Integer;
        }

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

    /// <summary>A collection of the program, or a new one with what is in a table.</summary>
    public TItems? Items<TItems, T>(int index) where TItems : class
    {
        if (Lua.TypeOf(lua, index) != LuaType.Table) return Object<TItems>(index);
        var items = Reader.ReadArray<T>(State, lua, index);
        return items as TItems ?? (TItems)(object)new List<T>(items);
    }

    /// <inheritdoc cref="Items"/>
    public Dictionary<TKey, TValue>? Map<TKey, TValue>(int index) where TKey : notnull =>
        Lua.TypeOf(lua, index) == LuaType.Table ? Reader.ReadMap<TKey, TValue>(State, lua, index) : Object<Dictionary<TKey, TValue>>(index);

    /// <summary>Steps over several frames: those of the program, or a function that yields what it waits for.</summary>
    public IEnumerator? Steps(int index) =>
        Lua.TypeOf(lua, index) == LuaType.Function ? new ScriptSteps(Get<LuaFunction>(index)) : Object<IEnumerator>(index);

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

    /// <summary>A table can always be a collection.</summary>
    public bool IsItems<T>(int index) => Lua.TypeOf(lua, index) == LuaType.Table || Is<T>(index);

    // ---- Results: each says how many there are ---------------------------------------------------------------

    public int Return() => 0;

    public int Return(bool value)
    {
        if (Frame.IsKnown) Frame.Push(lua, value ? Frame.Tag.True : Frame.Tag.False);
        else Lua.PushBoolean(lua, value ? 1 : 0);
        return 1;
    }

    public int Return(long value)
    {
        if (Frame.IsKnown) Frame.Push(lua, Frame.Tag.Integer)->Integer = value;
        else Lua.PushInteger(lua, value);
        return 1;
    }

    public int Return(double value)
    {
        if (Frame.IsKnown) Frame.Push(lua, Frame.Tag.Float)->Number = value;
        else Lua.PushNumber(lua, value);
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

    public int ReturnAny<T>(T value)
    {
        LuaValue.From(value).Push(State, lua);
        return 1;
    }

    /// <summary>What the script passed, back to it.</summary>
    public int ReturnArgument(int index)
    {
        Lua.PushValue(lua, index);
        return 1;
    }

    /// <summary>The method that is asked for by name.</summary>
    public int ReturnMethod()
    {
        Lua.PushValue(lua, 2);
        Lua.RawGet(lua, Lua.Upvalue(2));
        return 1;
    }

    /// <summary>A list that was read from a table, and filled or changed since, is written back into it.</summary>
    public void Update<T>(int index, IList<T>? items)
    {
        if (items is null || Lua.TypeOf(lua, index) != LuaType.Table) return;
        int length = (int)Lua.RawLength(lua, index);
        for (int i = 0; i < Math.Max(items.Count, length); i++)
        {
            if (i < items.Count) ReturnAny(items[i]);
            else Lua.PushNil(lua);
            Lua.RawSetAt(lua, index, i + 1);
        }
    }

    public int ReturnStruct<T>(T value) where T : struct
    {
        if (RuntimeHelpers.IsReferenceOrContainsReferences<T>()) State.Objects.Push(lua, value);
        else StructType<T>.Instance.Push(State, lua, value);
        return 1;
    }

    /// <summary>What stands in Lua for an object or a struct; null for anything else.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static Handle* HandleAt(nint lua, int index)
    {
        if (!Frame.IsKnown) return Lua.TypeOf(lua, index) == LuaType.UserData ? (Handle*)Lua.ToUserData(lua, index) : null;
        var argument = Frame.Argument(lua, index, Frame.Tag.UserData);
        return argument == null ? null : argument->UserData->Handle;
    }

    // ---- Mistakes --------------------------------------------------------------------------------------------

    /// <summary>For a group of overloads of which none takes what was passed.</summary>
    public Exception NoOverload(int firstPlace)
    {
        var given = new List<string>();
        for (int i = firstPlace; i <= Count; i++) given.Add(Describe(i));
        return new LuaArgumentException(0, $"no form of this takes ({string.Join(", ", given)})");
    }

    private T? OtherObject<T>(int index) where T : class => Any(index) switch
    {
        null => null,
        T fitting => fitting,
        _ => throw Mismatch(index, "a " + typeof(T).Name),
    };

    private LuaArgumentException NoSelf() => new(0, self != null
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
