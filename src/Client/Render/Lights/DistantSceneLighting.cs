using Engine.Graphics;

namespace CustomPipeline;

/// <summary>Keeps distant objects, such as the sky and mountains, in undimmed light while the hero is in a dark lighting area.</summary>
internal static class DistantSceneLighting
{
    /// <summary>The minimum for <see cref="AreaFactors"/>, since the undimmed light is restored by dividing by them.</summary>
    private const float MinFactor = 0.01f;

    private static readonly PropertyId[] sunColors = ["_MainLightColor", "_SunColor"];
    private static readonly PropertyId ambientSky = "_AmbientSky";

    /// <summary>The factors by which the lighting area of the hero dims the sun's and the sky's light; white for none.</summary>
    public static (Color Sun, Color Sky) AreaFactors { get; set; } = (Color.White, Color.White);

    /// <summary>Sets the shader globals to the undimmed light, for the distant objects that are drawn until <see cref="End"/>.</summary>
    public static void Begin() => Scale(static factor => 1 / MathF.Max(factor, MinFactor));

    public static void End() => Scale(static factor => MathF.Max(factor, MinFactor));

    private static void Scale(Func<float, float> change)
    {
        if (AreaFactors == (Color.White, Color.White)) return;
        foreach (var id in sunColors) Scale(id, AreaFactors.Sun, change);
        Scale(ambientSky, AreaFactors.Sky, change);
    }

    private static void Scale(PropertyId id, Color factor, Func<float, float> change) =>
        ShaderGlobals.SetVector(id, ShaderGlobals.GetVector(id) * new Vector4(change(factor.R), change(factor.G), change(factor.B), 1));
}
