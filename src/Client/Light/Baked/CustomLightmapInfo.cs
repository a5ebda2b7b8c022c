namespace KX;

/// <summary>The positions of many renderers in the light maps, as an asset.</summary>
public sealed class CustomLightmapInfo : DataAsset
{
    public CustomLightmapData[] lightDataInfo = [];
}
