namespace KX;

/// <summary>The places of many renderers in the light maps, as an asset.</summary>
public sealed class CustomLightmapInfo : DataAsset
{
    public CustomLightmapData[] lightDataInfo = [];
}
