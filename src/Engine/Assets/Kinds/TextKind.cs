namespace Engine.Assets.Kinds;

/// <summary>The asset type of texts and other files that are stored unchanged.</summary>
internal sealed class TextKind : AssetKind<TextAsset>
{
    public override string Name => "text";

    protected override TextAsset Decode(AssetData data) => new(data.Reader.ReadBytes().ToArray());

    protected override void Encode(TextAsset asset, AssetWriter to) => to.Data.WriteBytes(asset.Bytes);
}
