using Engine.Rendering;

namespace Engine.UI;

/// <summary>Tells how large a camera sees what stands in the world, so that writing there is drawn as fine as it is seen.</summary>
internal readonly struct CanvasSight
{
    /// <summary>Steps for each doubling: with every step of the camera, all glyphs would have to be drawn afresh otherwise.</summary>
    private const float Steps = 16;

    private readonly Vector3 eye;
    private readonly Vector3 ahead;
    private readonly float near;
    private readonly float pixels;
    private readonly bool isFlat;

    public CanvasSight(Camera? camera)
    {
        if (!camera) return;
        (eye, ahead, near, isFlat) = (camera!.Transform.Position, camera.Transform.Forward, camera.Near, camera.IsOrthographic);
        pixels = camera.PixelRect.Height / Canvas.GetViewHeight(camera, 1);
    }

    /// <summary>Pixels for each unit of an element's own space; 0 for what lies behind the camera.</summary>
    public float GetScale(in Matrix4x4 element)
    {
        float depth = isFlat ? 1 : Vector3.Dot(element.Translation - eye, ahead);
        return depth > near ? new Vector3(element.M21, element.M22, element.M23).Length() * pixels / depth : 0;
    }

    /// <summary>The nearest scale that writing is drawn at.</summary>
    public static float Round(float scale) => MathF.Pow(2, MathF.Round(MathF.Log2(scale) * Steps) / Steps);
}
