using System.Diagnostics;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>Shader warm-up: draws once with each shader that the view needs, behind a loading screen, a few per frame.</summary>
/// <remarks>
/// A driver completes a shader program only when it is first drawn with the actual render targets and textures. That can take a tenth of a second.
/// Drivers cache the result on disk. If the driver is new to the game, programs that may be needed later are drawn, too.
/// </remarks>
internal static class ShaderWarmUp
{
    /// <summary>The time budget per frame. At least one program is drawn in each frame.</summary>
    private static readonly TimeSpan budget = TimeSpan.FromMilliseconds(25);

    private static readonly HashSet<ShaderProgram> done = [], waiting = [];
    private static int doneBefore;
    private static long start;

    /// <summary>Whether the current camera makes at most one draw call with each shader program, for the warm-up.</summary>
    public static bool IsRunning { get; set; }

    /// <summary>Whether objects are also drawn with the optional shader features that they don't need yet.</summary>
    public static bool IsThorough { get; private set; }

    /// <summary>The progress of the warm-up, 0 to 1. Falls when further shader programs are needed.</summary>
    public static float Progress => done.Count == 0 ? 0 : (float)done.Count / (done.Count + waiting.Count);

    /// <summary>Whether the warm-up is complete: the last frame needed no new shader program.</summary>
    public static bool IsComplete => done.Count == doneBefore && waiting.Count == 0;

    /// <summary>Restarts the warm-up.</summary>
    /// <param name="isThorough">Whether to include variants that may be needed later, and programs that were drawn before.</param>
    public static void Reset(bool isThorough)
    {
        done.Clear();
        IsThorough = isThorough;
    }

    public static void BeginFrame()
    {
        doneBefore = done.Count;
        waiting.Clear();
    }

    /// <summary>Whether to draw with a program now: only once, and within the frame's time budget.</summary>
    public static bool ClaimDraw(ShaderProgram program)
    {
        if ((program.WasDrawn && !IsThorough) || done.Contains(program)) return false;
        // A driver with its own thread answers a query only after all previous commands: the first time, those of the last frame.
        // Their duration must not count.
        GraphicsDevice.Gl.GetInteger(GetPName.Viewport, stackalloc int[4]);
        if (done.Count == doneBefore)
        {
            start = Stopwatch.GetTimestamp();
        }
        else if (Stopwatch.GetElapsedTime(start) > budget)
        {
            waiting.Add(program);
            return false;
        }

        return done.Add(program);
    }
}
