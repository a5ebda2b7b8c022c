namespace KX;

/// <summary>Gives the renderers of a copied object their places in the light maps back.</summary>
public sealed class LightmapInfoBuilder : Behaviour
{
    public CustomLightmapData[] lightDataInfo = [];

    public void ReBuildLightmapData()
    {
        foreach (var info in lightDataInfo) BakedLight.Put(info.render, info.lightmapIndex, info.lightmapScaleOffset);
    }

    protected override void OnFirstFrame() => ReBuildLightmapData();
}
