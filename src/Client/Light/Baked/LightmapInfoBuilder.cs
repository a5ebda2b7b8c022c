namespace KX;

/// <summary>Assigns the renderers of a copied object to the same light maps as those of the original, from a stored list.</summary>
public sealed class LightmapInfoBuilder : Behaviour
{
    public CustomLightmapData[] lightDataInfo = [];

    public void ReBuildLightmapData()
    {
        foreach (var info in lightDataInfo) BakedLight.Assign(info.render, info.lightmapIndex, info.lightmapScaleOffset);
    }

    protected override void OnFirstFrame() => ReBuildLightmapData();
}
