namespace Engine.Assets;

/// <summary>Reads stored values, with the texts, types and references that they share.</summary>
internal sealed class ValueReader
{
    private readonly string[] texts;
    private readonly StoredShape[] shapes;

    /// <param name="source">What log lines call the data: its bundle and name.</param>
    public ValueReader(DataReader data, string source)
    {
        Data = data;
        Source = source;
        texts = new string[data.ReadLength()];
        for (int i = 0; i < texts.Length; i++) texts[i] = data.ReadText();
        shapes = new StoredShape[data.ReadLength()];
        for (int i = 0; i < shapes.Length; i++) shapes[i] = StoredShape.Read(data, source);
    }

    public DataReader Data { get; }

    public string Source { get; }

    /// <summary>The objects and components of the tree that is being read, in stored order; null where the code knows no such component.</summary>
    public IReadOnlyList<EngineObject?> Parts { get; init; } = [];

    /// <summary>The assets that the data refers to.</summary>
    public IReadOnlyList<EngineObject?> Links { get; set; } = [];

    public StoredShape ReadShape() => shapes[Data.ReadCount()];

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
        var shape = ReadShape();
        object? record = shape.Type is null ? null : Activator.CreateInstance(shape.Type);
        shape.ReadValues(record, this);
        return record;
    }
}
