using Engine.Graphics;

namespace CustomPipeline;

/// <summary>Keeps the sky, clouds and mountains in the light of the time of day while a dark area around the hero dims everything else.</summary>
internal static class DistantSceneLighting
{
    /// <summary>The smallest factor. Below it, the full light could not be restored by a division.</summary>
    private const float Least = 0.01f;

    private static readonly PropertyId[] ofSun = ["_MainLightColor", "_SunColor"];
    private static readonly PropertyId ofSky = "_AmbientSky";

    /// <summary>How much of the sun's and the sky's light the area leaves, as factors.</summary>
    public static (Color Sun, Color Sky) Left { get; set; } = (Color.White, Color.White);

    /// <summary>Restores the full light for the objects drawn until <see cref="End"/>: those that are kilometres away.</summary>
    public static void Begin() => Scale(static left => 1 / MathF.Max(left, Least));

    public static void End() => Scale(static left => MathF.Max(left, Least));

    private static void Scale(Func<float, float> change)
    {
        if (Left == (Color.White, Color.White)) return;
        foreach (var id in ofSun) Scale(id, Left.Sun, change);
        Scale(ofSky, Left.Sky, change);
    }

    private static void Scale(PropertyId id, Color left, Func<float, float> change) =>
        ShaderGlobals.SetVector(id, ShaderGlobals.GetVector(id) * new Vector4(change(left.R), change(left.G), change(left.B), 1));
}
