using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Scripting.Native;

namespace Scripting.Binding;

/// <summary>A call from a script, as the generated bindings see it: arguments by place, from 1 on, and one result or none.</summary>
/// <remarks>
/// An exception thrown here becomes a Lua error at the place of the call. All members are small enough to vanish into the
/// bindings, so that a call stays in registers; the work is done in <see cref="Arguments"/> and <see cref="Results"/>.
/// </remarks>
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

    public int Count => Lua.Top(lua);

    internal nint Stack => lua;

    // ---- What the member belongs to --------------------------------------------------------------------------

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T Self<T>() where T : class =>
        self != null && self->Kind == 0 && self->Target is T target ? target : throw Mistakes.WrongSelf<T>(self);

    /// <summary>The same for an object that may be destroyed.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T LivingSelf<T>() where T : EngineObject =>
        Self<T>() is { IsDestroyed: false } target ? target : throw Mistakes.WrongSelf<T>(self);

    /// <summary>The struct where it lies: writing to it changes the script's value.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public ref T StructSelf<T>() where T : struct
    {
        if (!RuntimeHelpers.IsReferenceOrContainsReferences<T>() && self != null && self->Kind == StructType<T>.Instance.Number)
            return ref Unsafe.AsRef<T>(self->Data);
        if (self != null && self->Kind == 0 && self->Target is T) return ref Unsafe.Unbox<T>(self->Target!);
        throw Mistakes.WrongSelf<T>(self);
    }

    // ---- Arguments -------------------------------------------------------------------------------------------

    public bool Bool(int place) => Arguments.Bool(lua, place);

    public int Int(int place) => Arguments.Int(lua, place);

    public long Long(int place) => Arguments.Long(lua, place);

    public float Float(int place) => (float)Arguments.Double(lua, place);

    public double Double(int place) => Arguments.Double(lua, place);

    public string? Text(int place) => Arguments.Text(lua, place);

    /// <summary>A binary string where it lies in Lua, good until the call ends.</summary>
    public ReadOnlySpan<byte> Bytes(int place) => Arguments.Bytes(lua, place);

    public byte[]? ByteArray(int place) => IsMissing(place) ? null : Bytes(place).ToArray();

    /// <summary>An object, or null for nil.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T? Object<T>(int place) where T : class
    {
        var handle = Handle.At(lua, place);
        return handle != null && handle->Kind == 0 && handle->Target is T target ? target : Arguments.OtherObject<T>(lua, place);
    }

    /// <summary>Any value, as the type that fits it best.</summary>
    public object? Any(int place) => Arguments.Any(lua, place);

    /// <summary>A value of any other type. Nil is the default of those that can be null.</summary>
    public T Get<T>(int place) => Arguments.Get<T>(lua, place);

    /// <summary>False when it is nil or can't be one of the type.</summary>
    public bool TryGet<T>(int place, [MaybeNullWhen(false)] out T value) => Reader.TryRead(LuaState.Of(lua), lua, place, out value);

    /// <summary>A collection of the program, or a new one with what is in a table.</summary>
    public TItems? Items<TItems, T>(int place) where TItems : class => Arguments.Items<TItems, T>(lua, place);

    /// <inheritdoc cref="Items"/>
    public Dictionary<TKey, TValue>? Map<TKey, TValue>(int place) where TKey : notnull => Arguments.Map<TKey, TValue>(lua, place);

    /// <summary>Steps over several frames: those of the program, or a function that yields what it waits for.</summary>
    public IEnumerator? Steps(int place) => Arguments.Steps(lua, place);

    /// <summary>All arguments from a place on.</summary>
    public T[] Rest<T>(int place) => Arguments.Rest<T>(lua, place);

    /// <summary>True when an optional argument was left out or is nil.</summary>
    public bool IsMissing(int place) => Lua.TypeOf(lua, place) <= LuaType.Nil;

    // ---- What an argument could be: the choice between overloads ---------------------------------------------

    public bool Has(int least, int most) => Count >= least && Count <= most;

    public bool IsNumber(int place) => Lua.TypeOf(lua, place) == LuaType.Number;

    public bool IsWholeNumber(int place) => Arguments.IsWholeNumber(lua, place);

    public bool IsText(int place) => Lua.TypeOf(lua, place) is LuaType.Text or LuaType.Nil;

    public bool Is<T>(int place) => Arguments.Is<T>(lua, place);

    /// <summary>A table can always be a collection.</summary>
    public bool IsItems<T>(int place) => Lua.TypeOf(lua, place) == LuaType.Table || Is<T>(place);

    /// <summary>For a group of overloads of which none takes what was passed.</summary>
    public Exception NoOverload(int firstPlace) => Mistakes.NoOverload(lua, firstPlace);

    // ---- Results: each says how many there are ---------------------------------------------------------------

    public int Return(bool value) => Results.Push(lua, value);

    public int Return(long value) => Results.Push(lua, value);

    public int Return(double value) => Results.Push(lua, value);

    public int Return(string? value) => Results.Push(lua, value);

    public int Return(object? value) => Results.Push(lua, value);

    public int ReturnAddress(nint value) => Results.PushAddress(lua, value);

    public int ReturnStruct<T>(T value) where T : struct => Results.PushStruct(lua, value);

    public int ReturnAny<T>(T value) => Results.PushAny(lua, value);

    /// <summary>What the script passed, back to it.</summary>
    public int ReturnArgument(int place) => Results.PushArgument(lua, place);

    /// <summary>The method that is asked for by name.</summary>
    public int ReturnMethod() => Results.PushMethod(lua);

    /// <summary>A list that was read from a table, and filled or changed since, is written back into it.</summary>
    public void Update<T>(int place, IList<T>? items) => Results.Update(lua, place, items);

    /// <inheritdoc cref="Update{T}(int, IList{T})"/>
    public void Update<TKey, TValue>(int place, Dictionary<TKey, TValue>? map) where TKey : notnull => Results.Update(lua, place, map);
}
