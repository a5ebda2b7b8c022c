namespace Engine.Assets;

/// <summary>The packed bytes of one asset.</summary>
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

    /// <summary>What log lines call the asset: its bundle and its name.</summary>
    public string Source { get; }

    /// <summary>The number by which <see cref="AssetLinks"/> know another asset; -1 for none.</summary>
    public int ReadLink() => Reader.ReadCount() - 1;
}
