using Engine.Rendering;
using KX.Game;
using Scripting;

namespace KX;

/// <summary>How the light and the air shall be. What is left out stays as it is.</summary>
public struct LookChange
{
    internal SunLook? Sun;
    internal FigureLook? Figures;
    internal SunDirection? SunDirection;
    internal AmbientLook? Ambient;
    internal FogSetting? Fog;
    internal HollowFog? HollowFog;
    internal SkyLook? Sky;
    internal AreaLighting? Place;

    /// <summary>The lights that <see cref="Sun"/> and <see cref="Figures"/> are about; without the first, the scene's sun. Where several cover the scene, the oldest says.</summary>
    [BareReference] public Light? SunLight;
    [BareReference] public Light? FigureLight;

    /// <summary>The same with another change on top of it.</summary>
    internal readonly LookChange Under(in LookChange top) => this with
    {
        Sun = top.Sun ?? Sun,
        Figures = top.Figures ?? Figures,
        SunDirection = top.SunDirection ?? SunDirection,
        Ambient = top.Ambient ?? Ambient,
        Fog = top.Fog ?? Fog,
        HollowFog = top.HollowFog ?? HollowFog,
        Sky = top.Sky ?? Sky,
    };

    /// <summary>Takes what a script describes: "sunColor" with "sunIntensity", "sunWay" as angles, the colours "ambientSky", "ambientEquator" and
    /// "ambientGround", with "figures" what these have on top of it, "fogColor" with "fogEnd" and "fogPower", "skyColor", and what the hero's place
    /// has already taken from the light: "placeSun" with "placeIntensity", and "placeSky".</summary>
    internal static LookChange FromLua(LuaTable table)
    {
        var look = default(LookChange);
        if (table.TryGet("sunColor", out Color sun))
        {
            look.Sun = new SunLook { sceneLightColor = sun, sceneLightIntensity = table.Get("sunIntensity", 1f) };
            look.Figures = new FigureLook { charactorLightColor = sun, charactorLightIntensity = table.Get("sunIntensity", 1f) };
        }

        if (table.TryGet("sunWay", out Vector3 way)) look.SunDirection = new SunDirection(Mathx.Euler(way));
        if (table.TryGet("ambientSky", out Color above))
        {
            // Clear colours add to the light of the scene.
            var own = table.Get("figures", Color.Clear).WithAlpha(0);
            look.Ambient = new AmbientLook
            {
                sceneAmbientSky = above,
                sceneAmbientEquater = table.Get("ambientEquator", above),
                sceneAmbientGround = table.Get("ambientGround", above),
                charactorAmbientSky = own,
                charactorAmbientEquater = own,
                charactorAmbientGround = own,
            };
        }

        if (table.TryGet("fogColor", out Color fog))
        {
            look.Fog = FogSetting.Between(0, table.Get("fogEnd", 1000f), table.Get("fogPower", 1f), fog);
            look.HollowFog = KX.HollowFog.Like(fog);
        }

        if (table.TryGet("placeSun", out Color sunLeft)) look.Place = new AreaLighting { sun = sunLeft.ToLinear() * table.Get("placeIntensity", 1f), sky = table.Get("placeSky", Color.White).ToLinear() };
        if (table.TryGet("skyColor", out Color sky)) look.Sky = new SkyLook { skyColor = sky };
        return look;
    }
}
