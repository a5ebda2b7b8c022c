namespace Engine.Assets;

/// <summary>The serialized data of one asset.</summary>
public sealed class AssetData
{
    internal AssetData(ReadOnlyMemory<byte> bytes, string name, string source)
    {
        Reader = new DataReader(bytes);
        Name = name;
        Source = source;
    }

    public DataReader Reader { get; }

    public string Name { get; }

    /// <summary>The asset's bundle and name, for log messages.</summary>
    public string Source { get; }

    /// <summary>Reads a reference: the index of another asset in <see cref="AssetLinks"/>; -1 for none.</summary>
    public int ReadLink() => Reader.ReadCount() - 1;
}
