using Engine.Rendering;
using KX.Game;
using Scripting;

namespace KX;

/// <summary>A change of the lighting and fog. Parts that are null stay as they are.</summary>
public struct LookChange
{
    internal SunLook? Sun;
    internal FigureLook? Figures;
    internal SunDirection? SunDirection;
    internal AmbientLook? Ambient;
    internal FogSetting? Fog;
    internal HollowFog? HollowFog;
    internal SkyLook? Sky;
    internal AreaLighting? AreaLighting;

    /// <summary>The light to override as the sun. Null for that of the previous override or, without one, the scene's sun.</summary>
    [BareReference] public Light? SunLight;
    /// <summary>The light for characters, which <see cref="Figures"/> overrides. Null for that of the previous override, if any.</summary>
    [BareReference] public Light? FigureLight;

    /// <summary>Returns this change with its ambient light, fog, height fog and sky replaced by those that <paramref name="top"/> sets.</summary>
    internal readonly LookChange CombineWith(in LookChange top) => this with
    {
        Ambient = top.Ambient ?? Ambient,
        Fog = top.Fog ?? Fog,
        HollowFog = top.HollowFog ?? HollowFog,
        Sky = top.Sky ?? Sky,
    };

    /// <summary>Reads a change from a script's table, in which all values are optional.</summary>
    /// <remarks>
    /// The sun's light: "sunColor", "sunIntensity". Its direction, as angles in degrees: "sunWay". Ambient light: "ambientSky", "ambientEquator",
    /// "ambientGround", and "figures", an addition for characters. Fog: "fogColor", "fogEnd", "fogPower". The sky: "skyColor". The factors by which a
    /// dark area around the hero has already reduced the light: "placeSun", "placeIntensity", "placeSky". Each of these groups is ignored without its
    /// first value.
    /// </remarks>
    internal static LookChange FromLua(LuaTable table)
    {
        var look = default(LookChange);
        if (table.TryGet("sunColor", out Color sun)) look.Sun = new SunLook { sceneLightColor = sun, sceneLightIntensity = table.Get("sunIntensity", 1f) };
        if (table.TryGet("sunWay", out Vector3 angles)) look.SunDirection = new SunDirection(Mathx.Euler(angles));
        if (table.TryGet("ambientSky", out Color ambientSky))
        {
            // Colours with an alpha of 0 are added to the ambient light of the scene.
            var addition = table.Get("figures", Color.Clear).WithAlpha(0);
            look.Ambient = new AmbientLook
            {
                sceneAmbientSky = ambientSky,
                sceneAmbientEquater = table.Get("ambientEquator", ambientSky),
                sceneAmbientGround = table.Get("ambientGround", ambientSky),
                charactorAmbientSky = addition,
                charactorAmbientEquater = addition,
                charactorAmbientGround = addition,
            };
        }

        if (table.TryGet("fogColor", out Color fog))
        {
            look.Fog = FogSetting.Between(0, table.Get("fogEnd", 1000f), table.Get("fogPower", 1f), fog);
            look.HollowFog = KX.HollowFog.OfCurrentScene(fog);
        }

        if (table.TryGet("placeSun", out Color areaSun)) look.AreaLighting = new AreaLighting { sun = areaSun.ToLinear() * table.Get("placeIntensity", 1f), sky = table.Get("placeSky", Color.White).ToLinear() };
        if (table.TryGet("skyColor", out Color sky)) look.Sky = new SkyLook { skyColor = sky };
        return look;
    }
}
