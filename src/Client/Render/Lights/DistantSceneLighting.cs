using Engine.Graphics;

namespace CustomPipeline;

/// <summary>Keeps the sky, clouds and mountains in the light of the time of day while a dark area around the hero dims everything else.</summary>
internal static class DistantSceneLighting
{
    /// <summary>The smallest factor. Below it, the full light could not be restored by a division.</summary>
    private const float MinFactor = 0.01f;

    private static readonly PropertyId[] sunColors = ["_MainLightColor", "_SunColor"];
    private static readonly PropertyId ambientSky = "_AmbientSky";

    /// <summary>How much of the sun's and the sky's light the area leaves, as factors.</summary>
    public static (Color Sun, Color Sky) AreaFactors { get; set; } = (Color.White, Color.White);

    /// <summary>Restores the full light for the objects drawn until <see cref="End"/>: those that are kilometres away.</summary>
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
