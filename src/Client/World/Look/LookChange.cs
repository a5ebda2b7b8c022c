using Engine.Rendering;
using KX.Game;

namespace KX;

/// <summary>How the light and the air shall be. What is left out stays as it is.</summary>
public struct LookChange
{
    public SunLook? Sun;
    public AmbientLook? Ambient;
    public FogSetting? Fog;
    public HollowFog? HollowFog;

    /// <summary>The lights that <see cref="Sun"/> is about; without the first, the scene's sun. Where several cover it, the oldest says.</summary>
    [BareReference] public Light? SunLight;
    [BareReference] public Light? FigureLight;

    /// <summary>The same with another change on top of it.</summary>
    public readonly LookChange Under(in LookChange top) => this with
    {
        Sun = top.Sun ?? Sun,
        Ambient = top.Ambient ?? Ambient,
        Fog = top.Fog ?? Fog,
        HollowFog = top.HollowFog ?? HollowFog,
    };
}
