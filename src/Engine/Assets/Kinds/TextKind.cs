namespace Engine.Assets.Kinds;

/// <summary>Texts and other files as they are.</summary>
internal sealed class TextKind : AssetKind<TextAsset>
{
    public override string Name => "text";

    protected override TextAsset Decode(AssetData data) => new(data.Reader.ReadBytes().ToArray());

    protected override void Encode(TextAsset asset, AssetWriter to) => to.Data.WriteBytes(asset.Bytes);
}
