using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Scripting.Native;

namespace Scripting.Binding;

/// <summary>A call from a script to C#. Generated bindings read the arguments from it, by index from 1 on, and return the results.</summary>
/// <remarks>
/// An exception during the call becomes a Lua error at the script's line. All members are small enough to be inlined into the
/// bindings; the work is done in <see cref="Arguments"/> and <see cref="Results"/>.
/// </remarks>
public readonly unsafe ref struct LuaCall
{
    private readonly nint lua;
    private readonly Handle* self;

    /// <summary>Wraps a call from a script to a C# member.</summary>
    /// <param name="lua">The calling Lua thread.</param>
    /// <param name="self">The object or struct whose member is used; null if there is none.</param>
    internal LuaCall(nint lua, Handle* self)
    {
        this.lua = lua;
        this.self = self;
    }

    public int Count => Lua.Top(lua);

    internal nint Stack => lua;

    // ---- The instance ----------------------------------------------------------------------------------------

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T Self<T>() where T : class =>
        self != null && self->Kind == 0 && self->Target is T target ? target : throw ArgumentErrors.WrongSelf<T>(self);

    /// <summary>Returns the object whose member is used. Raises an error when it has another type or is destroyed.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T LivingSelf<T>() where T : EngineObject =>
        Self<T>() is { IsDestroyed: false } target ? target : throw ArgumentErrors.WrongSelf<T>(self);

    /// <summary>Returns a reference to the data of the struct whose member is used: writing to it changes the script's value.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public ref T StructSelf<T>() where T : struct
    {
        if (!RuntimeHelpers.IsReferenceOrContainsReferences<T>() && self != null && self->Kind == StructType<T>.Instance.Number)
            return ref Unsafe.AsRef<T>(self->Data);
        if (self != null && self->Kind == 0 && self->Target is T) return ref Unsafe.Unbox<T>(self->Target!);
        throw ArgumentErrors.WrongSelf<T>(self);
    }

    // ---- Arguments -------------------------------------------------------------------------------------------

    public bool Bool(int place) => Arguments.Bool(lua, place);

    public int Int(int place) => Arguments.Int(lua, place);

    public long Long(int place) => Arguments.Long(lua, place);

    public float Float(int place) => (float)Arguments.Double(lua, place);

    public double Double(int place) => Arguments.Double(lua, place);

    public string? Text(int place) => Arguments.Text(lua, place);

    /// <summary>Returns an argument as a binary string in Lua's memory, valid until the call ends.</summary>
    public ReadOnlySpan<byte> Bytes(int place) => Arguments.Bytes(lua, place);

    public byte[]? ByteArray(int place) => IsMissing(place) ? null : Bytes(place).ToArray();

    /// <summary>Returns an argument that is a C# object, which may be destroyed; null for nil.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T? Object<T>(int place) where T : class
    {
        var handle = Handle.At(lua, place);
        return handle != null && handle->Kind == 0 && handle->Target is T target ? target : Arguments.OtherObject<T>(lua, place);
    }

    /// <summary>Returns an argument of any type, as the C# type that fits it best.</summary>
    public object? Any(int place) => Arguments.Any(lua, place);

    /// <summary>
    /// Returns an argument of a type without a specific method like <see cref="Int"/>. Nil becomes null, or an error if the type doesn't allow that.
    /// </summary>
    public T Get<T>(int place) => Arguments.Get<T>(lua, place);

    /// <summary>Returns an argument that is a class. Nil is an error: often it is the misspelt name of a class.</summary>
    public Type Class(int place) => Get<Type?>(place) ?? throw ArgumentErrors.Mismatch(lua, place, "a class");

    /// <summary>Converts an argument. Returns false when it is nil or can't be converted.</summary>
    public bool TryGet<T>(int place, [MaybeNullWhen(false)] out T value) => Reader.TryRead(LuaState.Of(lua), lua, place, out value);

    /// <summary>Returns an argument as a C# collection. A table becomes a new collection with its elements, nil becomes null.</summary>
    public TItems? Items<TItems, T>(int place) where TItems : class => Arguments.Items<TItems, T>(lua, place);

    /// <inheritdoc cref="Items"/>
    public Dictionary<TKey, TValue>? Map<TKey, TValue>(int place) where TKey : notnull => Arguments.Map<TKey, TValue>(lua, place);

    /// <summary>Returns an argument as a routine: a C# enumerator, or a Lua function that yields what it waits for. Nil becomes null.</summary>
    public IEnumerator? Steps(int place) => Arguments.Steps(lua, place);

    /// <summary>Returns all arguments from an index on.</summary>
    public T[] Rest<T>(int place) => Arguments.Rest<T>(lua, place);

    /// <summary>Whether an optional argument was left out or is nil.</summary>
    public bool IsMissing(int place) => Lua.TypeOf(lua, place) <= LuaType.Nil;

    // ---- Tests of arguments, to choose an overload -----------------------------------------------------------

    public bool Has(int least, int most) => Count >= least && Count <= most;

    public bool IsNumber(int place) => Lua.TypeOf(lua, place) == LuaType.Number;

    public bool IsWholeNumber(int place) => Arguments.IsWholeNumber(lua, place);

    public bool IsText(int place) => Lua.TypeOf(lua, place) is LuaType.Text or LuaType.Nil;

    public bool Is<T>(int place) => Arguments.Is<T>(lua, place);

    /// <summary>Whether an argument fits a collection parameter. Every table does.</summary>
    public bool IsItems<T>(int place) => Lua.TypeOf(lua, place) == LuaType.Table || Is<T>(place);

    /// <summary>Returns the error for a call whose arguments fit no overload.</summary>
    /// <param name="firstPlace">The index of the first argument: 2 if the object comes before it, else 1.</param>
    public Exception NoOverload(int firstPlace) => ArgumentErrors.NoOverload(lua, firstPlace);

    // ---- Results: each method returns the number of results that it pushed -----------------------------------

    public int Return(bool value) => Results.Push(lua, value);

    public int Return(long value) => Results.Push(lua, value);

    public int Return(double value) => Results.Push(lua, value);

    public int Return(string? value) => Results.Push(lua, value);

    public int Return(object? value) => Results.Push(lua, value);

    public int ReturnAddress(nint value) => Results.PushAddress(lua, value);

    public int ReturnStruct<T>(T value) where T : struct => Results.PushStruct(lua, value);

    public int ReturnAny<T>(T value) => Results.PushAny(lua, value);

    /// <summary>Returns an argument to the script unchanged.</summary>
    public int ReturnArgument(int place) => Results.PushArgument(lua, place);

    /// <summary>Returns the method whose name was passed to an indexer, as in <c>list.Add</c>; nil if there is none.</summary>
    public int ReturnMethod() => Results.PushMethod(lua);

    /// <summary>Writes a list back into the table from which it was read, since the method may have changed it.</summary>
    public void Update<T>(int place, IList<T>? items) => Results.Update(lua, place, items);

    /// <summary>Writes a dictionary's entries back into the table from which it was read. Keys that the method removed stay in the table.</summary>
    public void Update<TKey, TValue>(int place, Dictionary<TKey, TValue>? map) where TKey : notnull => Results.Update(lua, place, map);
}
