/*
 * Dispatches on the type code, which for an enumeration is that of its underlying type, so
 * enumerations need no cases of their own. Widen and TryNarrow reinterpret the value in place,
 * without boxing; TryWiden serves values that are already boxed. Unsigned 64-bit numbers keep
 * their bits, not their value: ulong.MaxValue becomes -1 in Lua, and -1 narrows back to
 * ulong.MaxValue.
 */
using System.Runtime.CompilerServices;

namespace Scripting.Native;

/// <summary>Converts integers of all widths, enumerations included, to Lua's 64-bit integers and back.</summary>
internal static class Integers
{
    /// <summary>
    /// Reading through the exact type decides between sign and zero extension: sbyte -1 gives -1,
    /// byte 255 gives 255. Other types, bool and double included, throw.
    /// </summary>
    public static long Widen<T>(T value) => Type.GetTypeCode(typeof(T)) switch
    {
        TypeCode.Int32 => Unsafe.As<T, int>(ref value),
        TypeCode.Int64 or TypeCode.UInt64 => Unsafe.As<T, long>(ref value),
        TypeCode.UInt32 => Unsafe.As<T, uint>(ref value),
        TypeCode.Byte => Unsafe.As<T, byte>(ref value),
        TypeCode.SByte => Unsafe.As<T, sbyte>(ref value),
        TypeCode.Int16 => Unsafe.As<T, short>(ref value),
        TypeCode.UInt16 or TypeCode.Char => Unsafe.As<T, ushort>(ref value),
        _ => throw new InvalidCastException($"{typeof(T)} is not an integer type."),
    };

    /// <summary>
    /// Returns false with 0 for a non-integer instead of throwing, but the value must not be null.
    /// </summary>
    public static bool TryWiden(object value, out long integer)
    {
        switch (Type.GetTypeCode(value.GetType()))
        {
            // Convert.ToInt64 would throw above long.MaxValue, so this type stays out of the range
            // below.
            case TypeCode.UInt64:
                integer = (long)Convert.ToUInt64(value);
                return true;
            case TypeCode.Char:
                integer = (char)value;
                return true;
            case >= TypeCode.SByte and <= TypeCode.Int64:
                integer = Convert.ToInt64(value);
                return true;
            default:
                integer = 0;
                return false;
        }
    }

    /// <summary>Converts to a narrower type; false when the number doesn't fit.</summary>
    public static bool TryNarrow<T>(long integer, out T value)
    {
        // Each case writes the whole value, so clearing it first is needless.
        Unsafe.SkipInit(out value);
        switch (Type.GetTypeCode(typeof(T)))
        {
            // The comparison widens the truncated number again, and a difference means lost bits.
            // For a byte, 300 leaves 44 in the value and returns false.
            case TypeCode.Int32:
                Unsafe.As<T, int>(ref value) = (int)integer;
                return integer == (int)integer;
            case TypeCode.Int64 or TypeCode.UInt64:
                Unsafe.As<T, long>(ref value) = integer;
                return true;
            case TypeCode.UInt32:
                Unsafe.As<T, uint>(ref value) = (uint)integer;
                return integer == (uint)integer;
            case TypeCode.Byte:
                Unsafe.As<T, byte>(ref value) = (byte)integer;
                return integer == (byte)integer;
            case TypeCode.SByte:
                Unsafe.As<T, sbyte>(ref value) = (sbyte)integer;
                return integer == (sbyte)integer;
            case TypeCode.Int16:
                Unsafe.As<T, short>(ref value) = (short)integer;
                return integer == (short)integer;
            case TypeCode.UInt16 or TypeCode.Char:
                Unsafe.As<T, ushort>(ref value) = (ushort)integer;
                return integer == (ushort)integer;
            default:
                value = default!;
                return false;
        }
    }
}
