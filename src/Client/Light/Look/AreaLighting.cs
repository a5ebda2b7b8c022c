using CustomPipeline;

namespace KX;

/// <summary>What the place where the hero stands leaves of the light of the hour. Sky and mountains keep all of it.</summary>
internal record struct AreaLighting : ILightingSetting<AreaLighting>
{
    public Color sun;
    public Color sky;

    static AreaLighting ILightingSetting<AreaLighting>.Read(LitScene scene) => new() { sun = DistantSceneLighting.Left.Sun, sky = DistantSceneLighting.Left.Sky };

    readonly void ILightingSetting<AreaLighting>.Show(LitScene scene) => DistantSceneLighting.Left = (sun, sky);

    readonly AreaLighting ILightingSetting<AreaLighting>.Lerp(in AreaLighting target, float t) => Look.Lerp(this, target, t);
}
