using Engine.Rendering;
using Scripting;

namespace KX.Game;

/// <summary>The fog of a scene as one value, so that it can be stored, blended and restored.</summary>
[Record]
public record struct FogSetting : ILightingSetting<FogSetting>
{
    public bool active;
    public Color fogColor;

    /// <summary>The number of a <see cref="FogMode"/>: 1 is linear between two distances, the others use a density.</summary>
    public int fogMode;

    public float startDist;
    public float endDist;

    /// <summary>The exponent of linear fog: below 1 it is already dense nearby, above 1 only in the distance.</summary>
    public float power;
    public float density;

    /// <summary>Blends from one fog to another. If the first is inactive, only the colours are blended; all else comes from the second.</summary>
    public static FogSetting Lerp(in FogSetting a, in FogSetting b, float t)
    {
        t = Math.Clamp(t, 0, 1);
        var result = b;
        result.fogColor = Color.Lerp(a.fogColor, b.fogColor, t);
        if (!a.active) return result;

        if (b.fogMode == (int)FogMode.Linear)
        {
            result.startDist = Mathx.Lerp(a.startDist, b.startDist, t);
            result.endDist = Mathx.Lerp(a.endDist, b.endDist, t);
            result.power = Mathx.Lerp(a.power, b.power, t);
        }
        else
        {
            result.density = Mathx.Lerp(a.density, b.density, t);
        }

        return result;
    }

    /// <summary>Returns linear fog between two distances.</summary>
    /// <param name="power">The exponent: below 1 the fog is already dense nearby, above 1 only in the distance.</param>
    internal static FogSetting Between(float start, float end, float power, Color color) =>
        new() { active = true, fogMode = (int)FogMode.Linear, startDist = start, endDist = end, power = power, fogColor = color };

    /// <summary>Copies the current fog settings of the scene to this value.</summary>
    public void FromRender() => FromSettings(RenderSettings.Current);

    public readonly void Apply() => ApplyTo(RenderSettings.Current);

    static FogSetting ILightingSetting<FogSetting>.Read(LitScene scene)
    {
        var now = default(FogSetting);
        now.FromSettings(scene.Settings);
        return now;
    }

    readonly void ILightingSetting<FogSetting>.Show(LitScene scene) => ApplyTo(scene.Settings);

    readonly FogSetting ILightingSetting<FogSetting>.Lerp(in FogSetting target, float t) => Lerp(this, target, t);

    private void FromSettings(RenderSettings settings)
    {
        active = settings.Fog;
        fogColor = active ? settings.FogColor : Color.Clear;
        fogMode = (int)settings.FogMode;
        startDist = settings.FogStart;
        endDist = settings.FogEnd;
        power = settings.FogPower;
        density = settings.FogDensity;
    }

    /// <summary>Reads the settings from a script's table: "fogON", "fogColor", "fogMode", and "startDist" and "endDist" or "density".</summary>
    /// <remarks>Missing values count as false or 0.</remarks>
    public void FromLua(LuaTable table)
    {
        active = table.Get("fogON", false);
        fogColor = table.Get("fogColor", Color.Clear);
        fogMode = table.Get("fogMode", 0);
        if (fogMode == (int)FogMode.Linear)
        {
            startDist = table.Get("startDist", 0f);
            endDist = table.Get("endDist", 0f);
            power = 1;
        }
        else
        {
            density = table.Get("density", 0f);
        }
    }

    private readonly void ApplyTo(RenderSettings settings)
    {
        settings.Fog = active;
        settings.FogColor = fogColor;
        settings.FogMode = (FogMode)fogMode;
        settings.FogStart = startDist;
        settings.FogEnd = endDist;
        settings.FogPower = power;
        settings.FogDensity = density;
    }
}
