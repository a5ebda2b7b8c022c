namespace KX;

/// <summary>The positions of many renderers in the light maps, as an asset. Only stored: the client doesn't apply them.</summary>
public sealed class CustomLightmapInfo : DataAsset
{
    public CustomLightmapData[] lightDataInfo = [];
}
