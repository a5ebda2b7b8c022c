namespace KX;

/// <summary>Assigns renderers to light maps from a stored list, so that copies of an object keep its baked light.</summary>
public sealed class LightmapInfoBuilder : Behaviour
{
    public CustomLightmapData[] lightDataInfo = [];

    public void ReBuildLightmapData()
    {
        foreach (var info in lightDataInfo) BakedLight.Assign(info.render, info.lightmapIndex, info.lightmapScaleOffset);
    }

    protected override void OnFirstFrame() => ReBuildLightmapData();
}
