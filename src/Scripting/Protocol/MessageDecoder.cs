using Google.Protobuf;
using Google.Protobuf.Reflection;
using Scripting.Native;

namespace Scripting.Protocol;

/// <summary>Decodes messages in the wire format of protocol buffers into Lua tables.</summary>
/// <param name="unknown">Registry key of the weak table that stores the unknown fields of each message.</param>
internal sealed unsafe class MessageDecoder(int unknown)
{
    private const int MaxLevels = 100;
    private const int RoomForLevel = 12;

    /// <summary>Decodes a message and pushes it as a table.</summary>
    /// <param name="level">The nesting depth, 0 for the outermost message.</param>
    public void Decode(nint lua, MessageType type, ReadOnlySpan<byte> data, int level = 0)
    {
        if (level > MaxLevels || Lua.CheckStack(lua, RoomForLevel) == 0) throw new InvalidDataException("it is nested too deeply");
        Lua.CreateTable(lua, 0, 8);
        int table = Lua.Top(lua);
        foreach (var collection in type.Collections)
        {
            PushName(lua, collection.NameKey);
            Lua.CreateTable(lua, 0, 0);
            Lua.RawSet(lua, table);
        }

        MemoryStream? others = null;
        var reader = new WireReader(data);
        while (!reader.IsAtEnd)
        {
            int start = data.Length - reader.Remaining;
            uint tag = (uint)reader.ReadVarint();
            if (type.Find(WireFormat.GetTagFieldNumber(tag)) is { } field && CanRead(field, tag))
            {
                ReadField(lua, table, field, tag, ref reader, level);
            }
            else
            {
                reader.Skip(tag);
                (others ??= new MemoryStream()).Write(data[start..(data.Length - reader.Remaining)]);
            }
        }

        if (others is not null) KeepUnknown(lua, table, others.GetBuffer().AsSpan(0, (int)others.Length));
        Lua.RawGetAt(lua, Lua.RegistryIndex, type.DefaultsKey);
        Lua.SetMetatable(lua, table);
    }

    /// <summary>Whether a value has a wire type that its field allows. If not, as from a sender of another version, it counts as unknown.</summary>
    private static bool CanRead(MessageField field, uint tag)
    {
        var wire = WireFormat.GetTagWireType(tag);
        return wire == field.WireType || (field.IsList && wire == WireFormat.WireType.LengthDelimited);
    }

    private void ReadField(nint lua, int table, MessageField field, uint tag, ref WireReader reader, int level)
    {
        if (field.IsMap)
        {
            ReadEntry(lua, table, field, reader.ReadBlock(), level);
        }
        else if (field.IsList)
        {
            PushName(lua, field.NameKey);
            Lua.RawGet(lua, table);
            long length = (long)Lua.RawLength(lua, -1);
            bool isPacked = WireFormat.GetTagWireType(tag) != field.WireType;
            var values = isPacked ? new WireReader(reader.ReadBlock()) : reader;
            do
            {
                if (isPacked && values.IsAtEnd) break;
                PushValue(lua, field, ref values, level);
                Lua.RawSetAt(lua, -2, ++length);
            }
            while (isPacked);
            if (!isPacked) reader = values;
            Lua.Pop(lua, 1);
        }
        else
        {
            if (field.OneofKey != 0) SetOneof(lua, table, field);
            PushName(lua, field.NameKey);
            PushValue(lua, field, ref reader, level);
            Lua.RawSet(lua, table);
        }
    }

    /// <summary>Stores the name of a set member under the name of its oneof, and removes the member that was set before.</summary>
    private static void SetOneof(nint lua, int table, MessageField field)
    {
        PushName(lua, field.OneofKey);
        if (Lua.RawGet(lua, table) == LuaType.Nil)
        {
            Lua.Pop(lua, 1);
        }
        else
        {
            Lua.PushNil(lua);
            Lua.RawSet(lua, table);
        }

        PushName(lua, field.OneofKey);
        PushName(lua, field.NameKey);
        Lua.RawSet(lua, table);
    }

    private void ReadEntry(nint lua, int table, MessageField map, ReadOnlySpan<byte> entry, int level)
    {
        PushName(lua, map.NameKey);
        Lua.RawGet(lua, table);
        Decode(lua, map.Message!, entry, level + 1);
        int decoded = Lua.Top(lua);
        PushEntryField(lua, decoded, map.Message!.Find(1)!, level);
        if (!Fields.IsKey(lua, decoded + 1)) throw new InvalidDataException($"'{map.Name}' has an invalid key");
        PushEntryField(lua, decoded, map.Message!.Find(2)!, level);
        Lua.RawSet(lua, decoded - 1);
        Lua.SetTop(lua, decoded - 2);
    }

    /// <summary>Pushes the key or value of a map entry. One that was left out is 0, empty or false.</summary>
    /// <param name="entry">The stack index of the decoded entry.</param>
    private void PushEntryField(nint lua, int entry, MessageField field, int level)
    {
        PushName(lua, field.NameKey);
        if (Lua.RawGet(lua, entry) != LuaType.Nil) return;
        Lua.Pop(lua, 1);
        if (field.Message is not null)
        {
            Decode(lua, field.Message, [], level + 1);
            return;
        }

        ReadOnlySpan<byte> nothing = [0, 0, 0, 0, 0, 0, 0, 0];
        var reader = new WireReader(nothing);
        PushValue(lua, field, ref reader, level);
    }

    private void PushValue(nint lua, MessageField field, ref WireReader reader, int level)
    {
        switch (field.Kind)
        {
            case FieldType.Double: Lua.PushNumber(lua, BitConverter.UInt64BitsToDouble(reader.ReadFixed64())); break;
            case FieldType.Float: Lua.PushNumber(lua, BitConverter.UInt32BitsToSingle(reader.ReadFixed32())); break;
            case FieldType.Int32 or FieldType.Enum: Lua.PushInteger(lua, (int)reader.ReadVarint()); break;
            case FieldType.UInt32: Lua.PushInteger(lua, (uint)reader.ReadVarint()); break;
            case FieldType.Int64 or FieldType.UInt64: Lua.PushInteger(lua, (long)reader.ReadVarint()); break;
            case FieldType.SInt32 or FieldType.SInt64: Lua.PushInteger(lua, DecodeZigzag(reader.ReadVarint())); break;
            case FieldType.Fixed32: Lua.PushInteger(lua, reader.ReadFixed32()); break;
            case FieldType.SFixed32: Lua.PushInteger(lua, (int)reader.ReadFixed32()); break;
            case FieldType.Fixed64 or FieldType.SFixed64: Lua.PushInteger(lua, (long)reader.ReadFixed64()); break;
            case FieldType.Bool: Lua.PushBoolean(lua, reader.ReadVarint() != 0 ? 1 : 0); break;
            case FieldType.Message: Decode(lua, field.Message!, reader.ReadBlock(), level + 1); break;
            default: Texts.Push(lua, reader.ReadBlock()); break;
        }
    }

    /// <summary>Decodes a zigzag-encoded integer: 0, 1, 2, 3 stand for 0, -1, 1, -2.</summary>
    private static long DecodeZigzag(ulong value) => (long)(value >> 1) ^ -(long)(value & 1);

    /// <summary>Stores the unknown fields of a message, so that they are encoded again when it is sent on.</summary>
    private void KeepUnknown(nint lua, int table, ReadOnlySpan<byte> fields)
    {
        Lua.RawGetAt(lua, Lua.RegistryIndex, unknown);
        Lua.PushValue(lua, table);
        Texts.Push(lua, fields);
        Lua.RawSet(lua, -3);
        Lua.Pop(lua, 1);
    }

    private static void PushName(nint lua, int key) => Lua.RawGetAt(lua, Lua.RegistryIndex, key);
}
