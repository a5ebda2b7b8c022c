using Google.Protobuf;
using Google.Protobuf.Reflection;
using Scripting.Native;

namespace Scripting.Protocol;

/// <summary>A field of a message type: its number, its name as a Lua string, and the encoding of its values.</summary>
internal sealed class MessageField
{
    public MessageField(LuaState state, FieldDescriptor field, Func<MessageDescriptor, MessageType> find)
    {
        Name = field.Name;
        Number = field.FieldNumber;
        Kind = field.FieldType;
        IsMap = field.IsMap;
        IsList = field.IsRepeated && !field.IsMap;
        IsPacked = field.IsPacked && WireType != WireFormat.WireType.LengthDelimited;
        Message = Kind == FieldType.Message ? find(field.MessageType) : null;
        Enumeration = Kind == FieldType.Enum ? field.EnumType : null;
        OneofKey = field.RealContainingOneof is { } choice ? Keep(state, choice.Name) : 0;
        NameKey = Keep(state, Name);
    }

    public string Name { get; }

    public int Number { get; }

    public FieldType Kind { get; }

    public bool IsMap { get; }

    public bool IsList { get; }

    public bool IsPacked { get; }

    /// <summary>
    /// The type of the values if they are messages, otherwise null. For a map, the type of its entries, with the key in field 1 and the value in
    /// field 2.
    /// </summary>
    public MessageType? Message { get; }

    public EnumDescriptor? Enumeration { get; }

    /// <summary>Registry key of the field's name, a Lua string.</summary>
    public int NameKey { get; }

    /// <summary>Registry key of the name of the oneof that contains the field; 0 when there is none.</summary>
    public int OneofKey { get; }

    public WireFormat.WireType WireType => Kind switch
    {
        FieldType.Double or FieldType.Fixed64 or FieldType.SFixed64 => WireFormat.WireType.Fixed64,
        FieldType.Float or FieldType.Fixed32 or FieldType.SFixed32 => WireFormat.WireType.Fixed32,
        FieldType.String or FieldType.Bytes or FieldType.Message => WireFormat.WireType.LengthDelimited,
        _ => WireFormat.WireType.Varint,
    };

    private static int Keep(LuaState state, string name)
    {
        Texts.Push(state.Handle, name);
        return Lua.Reference(state.Handle, Lua.RegistryIndex);
    }
}
