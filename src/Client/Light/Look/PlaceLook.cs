using CustomPipeline;

namespace KX;

/// <summary>What the place where the hero stands leaves of the light of the hour. Sky and mountains keep all of it.</summary>
internal record struct PlaceLook : ILook<PlaceLook>
{
    public Color sun;
    public Color sky;

    static PlaceLook ILook<PlaceLook>.Read(LitScene scene) => new() { sun = DistantLight.Left.Sun, sky = DistantLight.Left.Sky };

    readonly void ILook<PlaceLook>.Show(LitScene scene) => DistantLight.Left = (sun, sky);

    readonly PlaceLook ILook<PlaceLook>.Toward(in PlaceLook target, float t) => Look.Lerp(this, target, t);
}
