namespace Engine.Assets;

/// <summary>Serializes the values of an asset. Texts, types and links to other assets are stored only once, in tables.</summary>
internal sealed class ValueWriter(AssetWriter asset)
{
    private readonly Dictionary<string, int> texts = [];
    private readonly Dictionary<Type, Shape> shapes = [];
    private readonly Dictionary<EngineObject, int> parts = new(ReferenceEqualityComparer.Instance);

    public DataWriter Data { get; private set; } = new();

    /// <summary>Assigns the next index to an object or component of the tree. Call it in the order in which the reader creates them.</summary>
    public void AddPart(EngineObject part) => parts.Add(part, parts.Count);

    public void WriteText(string? text) => Data.WriteCount(text is null ? 0 : NumberOf(texts, text) + 1);

    public void WriteReference(EngineObject? target)
    {
        if (!target) Data.WriteCount(0);
        else if (parts.TryGetValue(target, out int part)) Data.WriteCount((part * 2) + 1);
        else Data.WriteCount((asset.NumberOf(target) + 1) * 2);
    }

    public void WriteSchema(Type type) => Data.WriteCount(ShapeOf(type).Number);

    public void WriteRecord(object? record)
    {
        Data.Write(record is not null);
        if (record is null) return;
        WriteSchema(record.GetType());
        WriteValues(record.GetType(), TypeModel.Of(record.GetType()).Members.Select(member => KeyValuePair.Create(member, member.GetValue(record))));
    }

    public void WriteValues(Type type, IEnumerable<KeyValuePair<StoredMember, object?>> values)
    {
        var shape = ShapeOf(type);
        var outer = Data;
        foreach (var (member, value) in values)
        {
            Data = new DataWriter();
            ValueFormat.Of(member.Type).Write(value, this);
            outer.WriteCount(NumberOf(shape.Members, member) + 1);
            outer.WriteBytes(Data.Written.Span);
        }

        Data = outer;
        outer.WriteCount(0);
    }

    /// <summary>Writes the tables of texts and types to the asset, followed by all values.</summary>
    public void Finish()
    {
        var whole = asset.Data;
        whole.WriteCount(texts.Count);
        foreach (string text in texts.Keys) whole.WriteText(text);
        whole.WriteCount(shapes.Count);
        foreach (var (type, shape) in shapes)
        {
            whole.WriteText(StoredTypeNames.Of(type));
            whole.WriteCount(shape.Members.Count);
            foreach (var member in shape.Members.Keys)
            {
                whole.WriteText(member.Name);
                whole.WriteText(ValueFormat.Of(member.Type).Signature);
            }
        }

        whole.Append(Data);
    }

    private Shape ShapeOf(Type type)
    {
        if (!shapes.TryGetValue(type, out var shape)) shapes.Add(type, shape = new Shape(shapes.Count));
        return shape;
    }

    /// <summary>
    /// Returns the index of a key, and adds the key if it is new. None is ever removed, so the keys stay in the order of their indices.
    /// </summary>
    private static int NumberOf<T>(Dictionary<T, int> numbers, T key) where T : notnull
    {
        if (!numbers.TryGetValue(key, out int number)) numbers.Add(key, number = numbers.Count);
        return number;
    }

    private sealed record Shape(int Number)
    {
        public Dictionary<StoredMember, int> Members { get; } = [];
    }
}
