namespace Engine.Assets;

/// <summary>The schema of a serialized type, matched with the type in the current code.</summary>
internal sealed class StoredSchema
{
    private readonly Slot[] slots;

    private StoredSchema(string typeName, Type? type, Slot[] slots)
    {
        TypeName = typeName;
        Type = type;
        this.slots = slots;
    }

    public string TypeName { get; }

    /// <summary>The type in the current code; null if it no longer exists.</summary>
    public Type? Type { get; }

    /// <summary>Reads a schema, and logs errors for types and members that no longer exist or have another type.</summary>
    public static StoredSchema Read(DataReader data, string source)
    {
        string name = data.ReadText();
        var type = StoredTypeNames.Find(name);
        if (type is null) Log.Error($"{source}: there is no type {name}; its data is ignored.");

        var slots = new Slot[data.ReadLength()];
        for (int i = 0; i < slots.Length; i++)
        {
            string member = data.ReadText();
            string signature = data.ReadText();
            if (type is null) continue;
            if (TypeModel.Of(type).Find(member) is not { } found)
                Log.Error($"{source}: {type.Name} has no serialized member {member}; its value is ignored.");
            else if (ValueFormat.Of(found.Type) is { } format && format.Signature == signature)
                slots[i] = new Slot(found, format);
            else
                Log.Error($"{source}: {type.Name}.{member} has another type than when it was packed; its value is ignored.");
        }

        return new StoredSchema(name, type, slots);
    }

    /// <summary>Reads serialized values into an object, or skips them if it is null. A value that doesn't fit is logged and ignored.</summary>
    public void ReadValues(object? target, ValueReader from)
    {
        for (int number = from.Data.ReadCount(); number != 0; number = from.Data.ReadCount())
        {
            int length = from.Data.ReadLength();
            int end = from.Data.Position + length;
            if (target is not null && slots[number - 1] is { Member: { } member, Format: { } format })
            {
                try
                {
                    member.SetValue(target, format.Read(from));
                }
                catch (Exception exception) when (exception is not InvalidDataException)
                {
                    Log.Error($"{from.Source}: {member} can't be set: {(exception.InnerException ?? exception).Message}");
                }
            }

            from.Data.Position = end;
        }
    }

    private readonly record struct Slot(StoredMember? Member, ValueFormat? Format);
}
