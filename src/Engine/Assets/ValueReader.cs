namespace Engine.Assets;

/// <summary>Deserializes the values of an asset, with the tables of texts, types and references that they share.</summary>
internal sealed class ValueReader
{
    private readonly string[] texts;
    private readonly StoredSchema[] shapes;

    /// <summary>Creates a reader, and reads the tables of texts and types with which the data begins.</summary>
    /// <param name="source">The bundle and name of the data, for log messages.</param>
    public ValueReader(DataReader data, string source)
    {
        Data = data;
        Source = source;
        texts = new string[data.ReadLength()];
        for (int i = 0; i < texts.Length; i++) texts[i] = data.ReadText();
        shapes = new StoredSchema[data.ReadLength()];
        for (int i = 0; i < shapes.Length; i++) shapes[i] = StoredSchema.Read(data, source);
    }

    public DataReader Data { get; }

    public string Source { get; }

    /// <summary>The objects and components of the current tree, in stored order; null for components that can't be created.</summary>
    public IReadOnlyList<EngineObject?> Parts { get; init; } = [];

    /// <summary>The assets that the data refers to.</summary>
    public IReadOnlyList<EngineObject?> Links { get; set; } = [];

    public StoredSchema ReadSchema() => shapes[Data.ReadCount()];

    public string? ReadText()
    {
        int number = Data.ReadCount();
        return number == 0 ? null : texts[number - 1];
    }

    public EngineObject? ReadReference()
    {
        int number = Data.ReadCount();
        if (number == 0) return null;
        return number % 2 == 1 ? Parts[number / 2] : Links[(number / 2) - 1];
    }

    public object? ReadRecord()
    {
        if (!Data.ReadBool()) return null;
        var shape = ReadSchema();
        object? record = shape.Type is null ? null : Activator.CreateInstance(shape.Type);
        shape.ReadValues(record, this);
        return record;
    }
}
