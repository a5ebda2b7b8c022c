using CustomPipeline;

namespace KX;

/// <summary>
/// The factors by which a dark area has dimmed the light of sun and sky, white for none. Distant objects are drawn without the dimming.
/// </summary>
internal record struct AreaLighting : ILightingSetting<AreaLighting>
{
    public Color sun;
    public Color sky;

    static AreaLighting ILightingSetting<AreaLighting>.Read(LitScene scene) => new() { sun = DistantSceneLighting.AreaFactors.Sun, sky = DistantSceneLighting.AreaFactors.Sky };

    readonly void ILightingSetting<AreaLighting>.Show(LitScene scene) => DistantSceneLighting.AreaFactors = (sun, sky);

    readonly AreaLighting ILightingSetting<AreaLighting>.Lerp(in AreaLighting target, float t) => Look.Lerp(this, target, t);
}
