using Engine.UI;

namespace Startup;

/// <summary>Fits the interface to the shape of the screen, from the splash screen to the game.</summary>
public static class CanvasFit
{
    /// <summary>
    /// The minimum aspect ratio at which the interface is scaled to the height of the screen. On narrower screens, it is scaled to the width.
    /// </summary>
    private const float MinWideAspect = 1.6f;

    /// <summary>
    /// The height of the interface on narrow screens, in its pixels. It has the full width of its design down to an aspect ratio of 4:3. On
    /// narrower screens it would become tiny with that width, so it gets less.
    /// </summary>
    private const float NarrowHeight = 1000;

    /// <summary>The minimum width of the interface, in its pixels. All panels fit into it.</summary>
    private const float MinWidth = 824;

    /// <summary>Sets the scale of a canvas for a screen.</summary>
    /// <param name="size">The size of the screen in pixels.</param>
    public static void Apply(CanvasScaler scaler, Vector2 size)
    {
        float aspect = size.X / size.Y, width = scaler.ReferenceResolution.X;
        scaler.Match = aspect >= MinWideAspect ? 1 : 0;
        scaler.Factor = aspect >= MinWideAspect ? 1 : width / Math.Clamp(NarrowHeight * aspect, Math.Min(MinWidth, width), width);
    }
}
