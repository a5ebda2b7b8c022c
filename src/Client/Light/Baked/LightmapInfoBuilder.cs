namespace KX;

/// <summary>Restores the light map positions of the renderers in a copied object.</summary>
public sealed class LightmapInfoBuilder : Behaviour
{
    public CustomLightmapData[] lightDataInfo = [];

    public void ReBuildLightmapData()
    {
        foreach (var info in lightDataInfo) BakedLight.Assign(info.render, info.lightmapIndex, info.lightmapScaleOffset);
    }

    protected override void OnFirstFrame() => ReBuildLightmapData();
}
