namespace Engine.Assets.Kinds;

/// <summary>The asset type of all data assets, serialized by member.</summary>
internal sealed class DataAssetKind : AssetKind<DataAsset, DataAssetReader>
{
    public override string Name => "data";

    protected override DataAssetReader Decode(AssetData data) => new(data);

    protected override DataAsset Create(DataAssetReader reader, AssetLinks links) => reader.Create();

    protected override void Fill(DataAsset asset, DataAssetReader reader, AssetLinks links) => reader.Fill(asset, links.All);

    protected override void Encode(DataAsset asset, AssetWriter to)
    {
        var type = asset.GetType();
        Write(type, TypeModel.Of(type).Members.Select(member => KeyValuePair.Create(member, member.GetValue(asset))), to);
    }

    /// <summary>Writes a data asset from some of its values. Members that are left out keep their defaults.</summary>
    public static void Write(Type type, IEnumerable<KeyValuePair<StoredMember, object?>> values, AssetWriter to)
    {
        var writer = new ValueWriter(to);
        writer.WriteSchema(type);
        writer.WriteValues(type, values);
        writer.Finish();
    }
}

/// <summary>Deserializes a data asset, in one step instead of over several frames: large assets are mostly arrays, which are fast to read.</summary>
internal sealed class DataAssetReader
{
    private readonly ValueReader values;
    private readonly StoredSchema shape;

    public DataAssetReader(AssetData data)
    {
        values = new ValueReader(data.Reader, data.Source);
        shape = values.ReadSchema();
    }

    public DataAsset Create() => shape.Type is null
        ? throw new InvalidDataException($"there is no type {shape.TypeName}.")
        : (DataAsset)Activator.CreateInstance(shape.Type)!;

    public void Fill(DataAsset asset, IReadOnlyList<EngineObject?> links)
    {
        values.Links = links;
        shape.ReadValues(asset, values);
    }
}
