using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Sets the shader globals of the sky, the fog and the ambient light.</summary>
public static class SkyFogGlobals
{
    private static readonly PropertyId fogParameters = "_FogParams";
    private static readonly PropertyId skyTop = "_SkyTop";
    private static readonly PropertyId skyHorizon = "_SkyHorizon";
    private static readonly PropertyId skyGround = "_SkyGround";
    private static readonly PropertyId sunDirection = "_SunDirection";
    private static readonly PropertyId sunColor = "_SunColor";
    private static readonly PropertyId ambientSky = "_AmbientSky";
    private static readonly PropertyId ambientEquator = "_AmbientEquator";
    private static readonly PropertyId ambientGround = "_AmbientGround";

    /// <summary>Sets the shader globals of the sky, the sun, the fog and the ambient light.</summary>
    /// <param name="sun">The index of the sun in the visible lights, or -1.</param>
    public static void Publish(RenderSettings settings, CullingResults seen, int sun)
    {
        ShaderGlobals.SetKeyword("LIGHTMAP_ON", LightMap.All.Length > 0);
        float strength = settings.AmbientIntensity;
        ShaderGlobals.SetVector(ambientSky, settings.AmbientSky.ToLinear() * strength);
        ShaderGlobals.SetVector(ambientEquator, settings.AmbientEquator.ToLinear() * strength);
        ShaderGlobals.SetVector(ambientGround, settings.AmbientGround.ToLinear() * strength);

        ShaderGlobals.SetKeyword("FOG_LINEAR", settings.Fog && settings.FogMode == FogMode.Linear);
        ShaderGlobals.SetKeyword("FOG_DENSE", settings.Fog && settings.FogMode != FogMode.Linear);
        ShaderGlobals.SetVector(fogParameters, FogParameters(settings));
        ShaderGlobals.SetVector(skyTop, settings.SkyColor.ToLinear());
        ShaderGlobals.SetVector(skyHorizon, settings.FogColor.ToLinear());
        ShaderGlobals.SetVector(skyGround, settings.FogColor.ToLinear() * 0.9f);
        ShaderGlobals.SetVector(sunDirection, sun < 0 ? new Vector4(0, 1, 0, 0) : new Vector4(-seen.VisibleLights[sun].Forward, 0));
        ShaderGlobals.SetVector(sunColor, sun < 0 ? Color.Black : seen.VisibleLights[sun].FinalColor);
    }

    /// <summary>Returns the coefficient b for the fog shader, which approximates x^power by the cheaper x / (1 + b (1 - x)).</summary>
    private static float FogCurvature(float power) => MathF.Pow(2, Math.Clamp(power, 0.01f, 10)) - 2;

    private static Vector4 FogParameters(RenderSettings settings)
    {
        const float log2e = 1.442695f;
        float length = MathF.Max(settings.FogEnd - settings.FogStart, 0.01f);
        return settings.FogMode switch
        {
            FogMode.Linear => new Vector4(1 / length, -settings.FogStart / length, FogCurvature(settings.FogPower), 0),
            FogMode.Exponential => new Vector4(-settings.FogDensity * log2e, 0, 0, 0),
            _ => new Vector4(0, -settings.FogDensity * settings.FogDensity * log2e, 0, 0),
        };
    }
}
