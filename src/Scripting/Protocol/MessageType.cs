using Google.Protobuf.Reflection;
using Scripting.Native;

namespace Scripting.Protocol;

/// <summary>A message type, prepared for one Lua state: its fields by number and by name, and their default values.</summary>
internal sealed class MessageType
{
    private readonly Dictionary<int, MessageField> byNumber = [];
    private readonly Dictionary<string, MessageField?> byName = [];

    public MessageType(MessageDescriptor descriptor) => Name = descriptor.FullName;

    public string Name { get; }

    /// <summary>The fields that are lists or maps. Each decoded message has a table for each of them, even without entries.</summary>
    public List<MessageField> Collections { get; } = [];

    /// <summary>Registry key of the metatable that provides default values.</summary>
    public int DefaultsKey { get; private set; }

    public MessageField? Find(int number) => byNumber.GetValueOrDefault(number);

    /// <summary>Finds a field by its name. Returns false for an unknown name, and true with a null field for the name of a oneof.</summary>
    public bool TryFind(string name, out MessageField? field) => byName.TryGetValue(name, out field);

    /// <summary>Adds the fields of a descriptor. Separate from the constructor, because types may refer to each other in cycles.</summary>
    public void Describe(LuaState state, MessageDescriptor descriptor, Func<MessageDescriptor, MessageType> find)
    {
        nint lua = state.Handle;
        Lua.CreateTable(lua, 0, descriptor.Fields.InDeclarationOrder().Count);
        foreach (var described in descriptor.Fields.InDeclarationOrder())
        {
            var field = new MessageField(state, described, find);
            byNumber[field.Number] = field;
            byName[described.Name] = field;
            if (field.IsList || field.IsMap) Collections.Add(field);
            else if (!described.HasPresence || described.ToProto().HasDefaultValue) SetDefault(state, described);
        }

        foreach (var choice in descriptor.Oneofs.Take(descriptor.RealOneofCount)) byName[choice.Name] = null;

        Lua.CreateTable(lua, 0, 1);
        Texts.Push(lua, "__index");
        Lua.PushValue(lua, -3);
        Lua.RawSet(lua, -3);
        DefaultsKey = Lua.Reference(lua, Lua.RegistryIndex);
        Lua.Pop(lua, 1);
    }

    private static void SetDefault(LuaState state, FieldDescriptor field)
    {
        string text = field.ToProto().DefaultValue;
        LuaValue value = field.FieldType switch
        {
            FieldType.String => text,
            FieldType.Bytes => Array.Empty<byte>(),
            FieldType.Bool => text == "true",
            FieldType.Enum => (text.Length > 0 ? field.EnumType.FindValueByName(text) : field.EnumType.Values[0]).Number,
            FieldType.Float or FieldType.Double => text.Length > 0 ? double.Parse(text, System.Globalization.CultureInfo.InvariantCulture) : 0,
            _ => text.Length > 0 ? (long)Int128.Parse(text) : 0L,
        };
        Texts.Push(state.Handle, field.Name);
        value.Push(state, state.Handle);
        Lua.RawSet(state.Handle, -3);
    }
}
