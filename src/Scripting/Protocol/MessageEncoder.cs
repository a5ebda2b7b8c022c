/*
 * Turns a Lua table into protobuf bytes by walking its raw entries and looking up each key in the
 * MessageType. Encode clears the one shared writer and starts Write, which sends each entry
 * through WriteField to the map, list or single-value path; these end in WriteValue, which calls
 * Write again for a nested message. Values are read by absolute stack index, and each loop cuts
 * the stack back before its next step. Input that doesn't fit throws InvalidDataException, which
 * ProtocolModule rethrows as a LuaArgumentException.
 */
using Google.Protobuf;
using Google.Protobuf.Reflection;
using Scripting.Native;

namespace Scripting.Protocol;

/// <summary>Encodes Lua tables as messages in the wire format of protocol buffers. Throws for a field that the message type doesn't have.</summary>
/// <param name="unknown">Registry key of the unknown fields that <see cref="MessageDecoder"/> has stored. They are written back unchanged.</param>
internal sealed unsafe class MessageEncoder(int unknown)
{
    private const int MaxLevels = 100;
    /// <summary>
    /// Stack slots requested per message: its current key and value, and those of a map or an
    /// element of a list inside it, stay in place while a nested message is written.
    /// </summary>
    private const int RoomForLevel = 12;

    private readonly WireWriter writer = new();

    /// <summary>Encodes the table at a stack index as a message. The result is valid until the next call.</summary>
    public ReadOnlySpan<byte> Encode(nint lua, MessageType type, int index)
    {
        // A call that threw leaves its partial bytes in the writer.
        writer.Clear();
        Write(lua, type, index, 0);
        return writer.Written;
    }

    private void Write(nint lua, MessageType type, int table, int level)
    {
        if (Lua.TypeOf(lua, table) != LuaType.Table) throw new InvalidDataException($"a {type.Name} is a table");
        // This also ends the recursion for a table that contains itself, once level reaches 101.
        if (level > MaxLevels || Lua.CheckStack(lua, RoomForLevel) == 0) throw new InvalidDataException("it is nested too deeply");

        // Next sees raw entries only, so defaults that a decoded message gets from its metatable
        // aren't written.
        Lua.PushNil(lua);
        while (Lua.Next(lua, table) != 0)
        {
            int value = Lua.Top(lua);
            // The type is checked first because Lua converts a number key to a string in place,
            // which would confuse Next.
            string name = Lua.TypeOf(lua, value - 1) == LuaType.Text ? Texts.Get(lua, value - 1) : "[…]";
            if (!type.TryFind(name, out var field)) throw new InvalidDataException($"a {type.Name} has no field '{name}'");
            // The field is null for the name of a oneof, under which the decoder stores the name
            // of the member that is set. That entry has no encoding of its own.
            if (field is not null) WriteField(lua, field, value, level);
            Lua.SetTop(lua, value - 1);
        }

        WriteUnknown(lua, table);
    }

    private void WriteField(nint lua, MessageField field, int value, int level)
    {
        if (field.IsMap) WriteMap(lua, field, value, level);
        else if (field.IsList) WriteList(lua, field, value, level);
        else WriteTagged(lua, field, value, level);
    }

    private void WriteTagged(nint lua, MessageField field, int value, int level)
    {
        WriteTag(field, field.WireType);
        WriteValue(lua, field, value, level);
    }

    private void WriteTag(MessageField field, WireFormat.WireType type) => writer.WriteVarint(WireFormat.MakeTag(field.Number, type));

    /// <summary>
    /// The list must be on top of the stack, so that each element lands at list + 1.
    /// </summary>
    private void WriteList(nint lua, MessageField field, int list, int level)
    {
        CheckTable(lua, field, list);
        long length = (long)Lua.RawLength(lua, list);
        // Returning before the tag keeps an empty packed list from leaving an empty block.
        if (length == 0) return;
        if (field.IsPacked) WriteTag(field, WireFormat.WireType.LengthDelimited);
        int start = writer.Length;
        for (long i = 1; i <= length; i++)
        {
            Lua.RawGetAt(lua, list, i);
            // Packed values share the one tag and block opened above; otherwise each element
            // repeats the tag.
            if (field.IsPacked) WriteValue(lua, field, list + 1, level);
            else WriteTagged(lua, field, list + 1, level);
            Lua.SetTop(lua, list);
        }

        if (field.IsPacked) writer.CloseBlock(start);
    }

    /// <summary>Writes a map as a list of messages with a key and a value.</summary>
    private void WriteMap(nint lua, MessageField field, int map, int level)
    {
        CheckTable(lua, field, map);
        Lua.PushNil(lua);
        while (Lua.Next(lua, map) != 0)
        {
            WriteTag(field, WireFormat.WireType.LengthDelimited);
            int start = writer.Length;
            WriteTagged(lua, field.Message!.Find(1)!, map + 1, level);
            WriteTagged(lua, field.Message!.Find(2)!, map + 2, level);
            writer.CloseBlock(start);
            // Drops the value but keeps the key, from which Next continues.
            Lua.SetTop(lua, map + 1);
        }
    }

    private void WriteValue(nint lua, MessageField field, int value, int level)
    {
        switch (field.Kind)
        {
            case FieldType.Double: writer.WriteFixed64(BitConverter.DoubleToUInt64Bits(Number(lua, field, value))); break;
            case FieldType.Float: writer.WriteFixed32(BitConverter.SingleToUInt32Bits((float)Number(lua, field, value))); break;
            case FieldType.Fixed64 or FieldType.SFixed64: writer.WriteFixed64((ulong)Integer(lua, field, value)); break;
            case FieldType.Fixed32: writer.WriteFixed32((uint)Integer(lua, field, value, uint.MinValue, uint.MaxValue)); break;
            case FieldType.SFixed32: writer.WriteFixed32((uint)Integer(lua, field, value, int.MinValue, int.MaxValue)); break;
            case FieldType.UInt32: writer.WriteVarint((ulong)Integer(lua, field, value, uint.MinValue, uint.MaxValue)); break;
            // A negative number is sign-extended to 64 bits, so -1 takes ten bytes; the decoder
            // casts it back to int.
            case FieldType.Int32: writer.WriteVarint((ulong)Integer(lua, field, value, int.MinValue, int.MaxValue)); break;
            case FieldType.SInt32: writer.WriteVarint(EncodeZigzag(Integer(lua, field, value, int.MinValue, int.MaxValue))); break;
            case FieldType.SInt64: writer.WriteVarint(EncodeZigzag(Integer(lua, field, value))); break;
            // By Lua's rules only nil and false are false, so 0 and an empty string are written as
            // true.
            case FieldType.Bool: writer.WriteVarint(Lua.ToBoolean(lua, value) != 0 ? 1u : 0u); break;
            case FieldType.Enum: writer.WriteVarint((ulong)EnumerationValue(lua, field, value)); break;
            case FieldType.String or FieldType.Bytes: writer.WriteBlock(Text(lua, field, value)); break;
            case FieldType.Message:
                int start = writer.Length;
                Write(lua, field.Message!, value, level + 1);
                writer.CloseBlock(start);
                break;
            // Int64 and UInt64 share the same 64 bits: -1 in Lua is written as
            // 18446744073709551615 for a UInt64.
            default: writer.WriteVarint((ulong)Integer(lua, field, value)); break;
        }
    }

    private void WriteUnknown(nint lua, int table)
    {
        Lua.RawGetAt(lua, Lua.RegistryIndex, unknown);
        Lua.PushValue(lua, table);
        // The stored bytes include their tags, so they are appended as they are. For a table
        // without unknown fields the lookup gives nil.
        if (Lua.RawGet(lua, -2) == LuaType.Text) writer.Write(Texts.View(lua, -1));
        Lua.Pop(lua, 2);
    }

    /// <summary>
    /// The shift by 63 gives 0 or, for negative values, all ones: 1 becomes 2 ^ 0 = 2, and -2
    /// becomes -4 ^ -1 = 3.
    /// </summary>
    private static ulong EncodeZigzag(long value) => (ulong)((value << 1) ^ (value >> 63));

    // ---- Conversion of values, with an error for those that don't fit ------------------------------------------

    private static double Number(nint lua, MessageField field, int value)
    {
        int isNumber;
        double number = Lua.ToNumber(lua, value, &isNumber);
        return isNumber != 0 ? number : throw Mismatch(field, "a number");
    }

    /// <summary>
    /// Lua's conversion also accepts 3.0 and "3", but not 3.5. The bounds are inclusive.
    /// </summary>
    private static long Integer(nint lua, MessageField field, int value, long least = long.MinValue, long most = long.MaxValue)
    {
        int isInteger;
        long number = Lua.ToInteger(lua, value, &isInteger);
        if (isInteger == 0) throw Mismatch(field, "an integer");
        return number >= least && number <= most ? number : throw Mismatch(field, $"between {least} and {most}");
    }

    /// <summary>
    /// A string is looked up only as a name, so "1" fails where 1 passes. Numbers needn't belong to
    /// the enumeration.
    /// </summary>
    private static long EnumerationValue(nint lua, MessageField field, int value)
    {
        if (Lua.TypeOf(lua, value) != LuaType.Text) return Integer(lua, field, value, int.MinValue, int.MaxValue);
        return field.Enumeration!.FindValueByName(Texts.Get(lua, value))?.Number ?? throw Mismatch(field, $"a {field.Enumeration.FullName}");
    }

    /// <summary>
    /// Numbers are refused, not converted, which also leaves a map's key unchanged for Next.
    /// </summary>
    private static ReadOnlySpan<byte> Text(nint lua, MessageField field, int value) =>
        Lua.TypeOf(lua, value) == LuaType.Text ? Texts.View(lua, value) : throw Mismatch(field, "a string");

    private static void CheckTable(nint lua, MessageField field, int value)
    {
        if (Lua.TypeOf(lua, value) != LuaType.Table) throw Mismatch(field, "a table");
    }

    private static InvalidDataException Mismatch(MessageField field, string expected) => new($"'{field.Name}' should be {expected}");
}
