using Engine.Graphics;

namespace CustomPipeline;

/// <summary>Keeps sky, clouds and mountains in the light of the hour while the place where the hero stands takes some of it from all else.</summary>
internal static class DistantSceneLighting
{
    /// <summary>Darker than that, nothing could be won back from what is left.</summary>
    private const float Least = 0.01f;

    private static readonly PropertyId[] ofSun = ["_MainLightColor", "_SunColor"];
    private static readonly PropertyId ofSky = "_AmbientSky";

    /// <summary>What the place leaves of the sun's light and of that of the sky, as shares of the amounts.</summary>
    public static (Color Sun, Color Sky) Left { get; set; } = (Color.White, Color.White);

    /// <summary>What is drawn until <see cref="End"/> lies kilometres away.</summary>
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
