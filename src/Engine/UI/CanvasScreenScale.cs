using Engine.Rendering;

namespace Engine.UI;

/// <summary>The scale at which a camera shows a canvas in the world, to render its text at the right resolution.</summary>
internal readonly struct CanvasScreenScale
{
    /// <summary>Steps per doubling of the scale, so that texts of nearly the same scale share their glyphs in the atlas.</summary>
    private const float Steps = 16;

    private readonly Vector3 eye;
    private readonly Vector3 ahead;
    private readonly float near;
    private readonly float pixels;
    private readonly bool isFlat;

    public CanvasScreenScale(Camera? camera)
    {
        if (!camera) return;
        (eye, ahead, near, isFlat) = (camera!.Transform.Position, camera.Transform.Forward, camera.Near, camera.IsOrthographic);
        pixels = camera.PixelRect.Height / Canvas.GetViewHeight(camera, 1);
    }

    /// <summary>Returns how many screen pixels one local unit of an element covers. 0 if the element is too close to a perspective camera, or
    /// behind it.</summary>
    /// <param name="element">The element's world matrix.</param>
    public float GetScale(in Matrix4x4 element)
    {
        float scale = new Vector3(element.M21, element.M22, element.M23).Length() * pixels;
        if (isFlat) return scale;
        float depth = Vector3.Dot(element.Translation - eye, ahead);
        return depth > near ? scale / depth : 0;
    }

    /// <summary>Rounds a scale to the nearest of the <see cref="Steps"/> per doubling.</summary>
    public static float Round(float scale) => MathF.Pow(2, MathF.Round(MathF.Log2(scale) * Steps) / Steps);
}
