using System.Diagnostics;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>Lets the device meet shaders a few at a time, while something covers the picture.</summary>
/// <remarks>
/// A driver finishes a program only when it first draws with it: it wants to know the targets, the blending and the textures.
/// That can take a tenth of a second for each. So what is drawn here is what will be seen, but every program just once.
/// Drivers remember what they have finished. One that is new to the game also meets what may be needed later.
/// </remarks>
internal static class FirstDraws
{
    /// <summary>What each frame may spend on it. At least one program gets its turn.</summary>
    private static readonly TimeSpan share = TimeSpan.FromMilliseconds(25);

    private static readonly HashSet<ShaderProgram> done = [], waiting = [];
    private static int doneBefore;
    private static long start;

    /// <summary>Whether what is drawn now is covered.</summary>
    public static bool AreAlone { get; set; }

    /// <summary>Whether things are drawn in every way in which they may show later.</summary>
    public static bool AreThorough { get; private set; }

    /// <summary>How many of the programs have been drawn with, from 0 to 1.</summary>
    public static float Progress => done.Count == 0 ? 0 : (float)done.Count / (done.Count + waiting.Count);

    /// <summary>Whether the last frame had nothing new.</summary>
    public static bool AreOver => done.Count == doneBefore && waiting.Count == 0;

    /// <summary>Begins anew: another scene may be drawn into other targets.</summary>
    public static void Reset(bool areThorough)
    {
        done.Clear();
        AreThorough = areThorough;
    }

    public static void BeginFrame()
    {
        doneBefore = done.Count;
        waiting.Clear();
    }

    /// <summary>Whether it is a program's turn to be drawn with.</summary>
    public static bool Take(ShaderProgram program)
    {
        if ((program.WasDrawn && !AreThorough) || done.Contains(program)) return false;
        // A driver with a thread of its own answers only once it has done all that it was told before: at first that is the last frame.
        GraphicsDevice.Gl.GetInteger(GetPName.Viewport, stackalloc int[4]);
        if (done.Count == doneBefore)
        {
            start = Stopwatch.GetTimestamp();
        }
        else if (Stopwatch.GetElapsedTime(start) > share)
        {
            waiting.Add(program);
            return false;
        }

        return done.Add(program);
    }
}
