using System.Diagnostics;

namespace Engine.Graphics;

/// <summary>Lets the device meet shaders a few at a time, while something covers the picture.</summary>
/// <remarks>
/// A driver finishes a program only when it first draws with it: it wants to know the targets, the blending and the textures.
/// That can take a tenth of a second for each. So what is drawn here is what will be seen, but every program just once.
/// </remarks>
internal static class FirstDraws
{
    /// <summary>What each frame may spend on it. At least one program gets its turn.</summary>
    private static readonly TimeSpan share = TimeSpan.FromMilliseconds(25);

    private static readonly HashSet<ShaderProgram> waiting = [];
    private static int met;
    private static int metBefore;
    private static long start;

    /// <summary>Whether what is drawn now is covered.</summary>
    public static bool AreAlone { get; set; }

    /// <summary>How many of the programs have been drawn with, from 0 to 1.</summary>
    public static float Progress => met == 0 ? 0 : (float)met / (met + waiting.Count);

    /// <summary>Whether the last frame had nothing new.</summary>
    public static bool AreOver => met == metBefore && waiting.Count == 0;

    public static void Reset() => met = 0;

    public static void BeginFrame()
    {
        metBefore = met;
        waiting.Clear();
        start = Stopwatch.GetTimestamp();
    }

    /// <summary>Whether it is a program's turn to be drawn with.</summary>
    public static bool Take(ShaderProgram program)
    {
        if (program.WasDrawn) return false;
        if (met > metBefore && Stopwatch.GetElapsedTime(start) > share)
        {
            waiting.Add(program);
            return false;
        }

        met++;
        return true;
    }
}
