/*
 * Carries one value from C# to Lua in two steps. A conversion only records the value, as a kind
 * plus an object reference or 16 inline bytes, and doesn't touch Lua. Push later switches on that
 * kind and puts the value on the stack of the given Lua thread. Conversions and Push must
 * therefore agree on which field each kind uses.
 */
using System.Runtime.CompilerServices;
using Scripting.Binding;
using Scripting.Native;

namespace Scripting;

/// <summary>A value to pass to Lua. Common C# types convert implicitly; numbers, booleans and vectors are not boxed.</summary>
public readonly struct LuaValue
{
    /// <summary>
    /// Decides which of the other two fields counts. Only Struct uses both: the type in the
    /// reference and the content in the bits.
    /// </summary>
    private readonly Kind kind;
    private readonly object? reference;
    private readonly Bits bits;

    private LuaValue(Kind kind, object? reference) => (this.kind, this.reference) = (kind, reference);

    private LuaValue(Kind kind, long bits) => (this.kind, this.bits.Low) = (kind, bits);

    private LuaValue(StructType type, Bits bits) => (kind, reference, this.bits) = (Kind.Struct, type, bits);

    private LuaValue(long integer) : this(Kind.Integer, integer)
    {
    }

    private LuaValue(double number) : this(Kind.Number, BitConverter.DoubleToInt64Bits(number))
    {
    }

    private enum Kind : byte
    {
        /// <summary>
        /// Must stay first: a default LuaValue has kind 0 and is therefore pushed as nil.
        /// </summary>
        Nil,
        Flag,
        Integer,
        Number,
        Pointer,
        Text,
        Bytes,
        Object,
        Struct,
    }

    public static implicit operator LuaValue(bool value) => From(value);

    public static implicit operator LuaValue(int value) => new((long)value);

    public static implicit operator LuaValue(uint value) => new((long)value);

    public static implicit operator LuaValue(long value) => new(value);

    public static implicit operator LuaValue(ulong value) => new((long)value);

    public static implicit operator LuaValue(float value) => new((double)value);

    public static implicit operator LuaValue(double value) => new(value);

    /// <summary>Converts an address to light userdata.</summary>
    public static implicit operator LuaValue(nint value) => From(value);

    /// <summary>
    /// A null string keeps the kind Text; Push checks for it and pushes nil.
    /// </summary>
    public static implicit operator LuaValue(string? value) => new(Kind.Text, value);

    /// <summary>Converts bytes to a binary string.</summary>
    public static implicit operator LuaValue(byte[]? value) => new(Kind.Bytes, value);

    public static implicit operator LuaValue(Vector3 value) => From(value);

    public static implicit operator LuaValue(EngineObject? value) => new(Kind.Object, value);

    public static implicit operator LuaValue(LuaReference? value) => new(Kind.Object, value);

    /// <summary>Converts a value of any type, also one without an implicit conversion.</summary>
    public static LuaValue From<T>(T value)
    {
        // These four types are primitives too, so they must be tested before IsPrimitive, which
        // would widen them as integers. Reinterpreting the value avoids boxing it.
        if (typeof(T) == typeof(bool)) return new LuaValue(Kind.Flag, Unsafe.As<T, byte>(ref value));
        if (typeof(T) == typeof(nint)) return new LuaValue(Kind.Pointer, Unsafe.As<T, nint>(ref value));
        if (typeof(T) == typeof(float)) return new LuaValue((double)Unsafe.As<T, float>(ref value));
        if (typeof(T) == typeof(double)) return new LuaValue(Unsafe.As<T, double>(ref value));
        if (typeof(T).IsPrimitive || typeof(T).IsEnum) return new LuaValue(Integers.Widen(value));
        // The bits are invisible to the garbage collector, so a struct with references can't be
        // stored in them. The size limit is 16 bytes: a struct of three floats takes 12 and fits,
        // while one of three longs takes 24 and is boxed below.
        if (typeof(T).IsValueType && !RuntimeHelpers.IsReferenceOrContainsReferences<T>() && Unsafe.SizeOf<T>() <= Unsafe.SizeOf<Bits>())
            return new LuaValue(StructType<T>.Instance, Bits.Of(value));
        // Strings and byte arrays passed as T also end here with the kind Object, unlike in their
        // implicit conversions.
        return new LuaValue(Kind.Object, value);
    }

    internal unsafe void Push(LuaState state, nint lua)
    {
        switch (kind)
        {
            case Kind.Nil:
                Lua.PushNil(lua);
                break;
            case Kind.Flag:
                Lua.PushBoolean(lua, (int)bits.Low);
                break;
            case Kind.Integer:
                Lua.PushInteger(lua, bits.Low);
                break;
            case Kind.Number:
                Lua.PushNumber(lua, BitConverter.Int64BitsToDouble(bits.Low));
                break;
            case Kind.Pointer:
                Lua.PushPointer(lua, (void*)bits.Low);
                break;
            case Kind.Text:
                if (reference is null) Lua.PushNil(lua);
                else state.Names.Push(lua, (string)reference);
                break;
            case Kind.Bytes:
                Texts.Push(lua, (byte[]?)reference);
                break;
            case Kind.Struct:
                // A local has a fixed address on the stack, whereas this value may lie in a
                // movable array. The pointer is valid only during the call.
                var copy = bits;
                ((StructType)reference!).Push(state, lua, &copy);
                break;
            // Handles Object, including a null reference, which keeps that kind.
            default:
                state.Objects.Push(lua, reference);
                break;
        }
    }

    /// <summary>Inline storage for numbers and small structs, such as vectors, quaternions and colours.</summary>
    private struct Bits
    {
        public long Low;
        public long High;

        public static Bits Of<T>(T value)
        {
            // Zeroes the bytes that a smaller T leaves unwritten. A T above 16 bytes would
            // overwrite neighbouring memory, so the caller checks the size first.
            Bits bits = default;
            Unsafe.As<Bits, T>(ref bits) = value;
            return bits;
        }
    }
}
