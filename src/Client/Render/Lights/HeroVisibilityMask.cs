using Engine.Graphics;
using Engine.Rendering;
using KX.Const;
using KX.Core;

namespace CustomPipeline;

/// <summary>
/// An opening around the hero in the image, in which shaders discard objects that would hide the hero, such as posts, trunks and other
/// characters. There is none in cutscenes.
/// </summary>
internal static class HeroVisibilityMask
{
    /// <summary>
    /// In metres: the height of the hero's centre, half the width of the opening, and the maximum distance from the end of the opening to the hero.
    /// </summary>
    private const float HalfHeight = 1.1f, HalfWidth = 0.75f, Clearance = 0.9f;

    private static readonly PropertyId id = "_HeroSight";

    private static Transform? Hero => HeroTransforms.IsInCutscene ? null : HeroTransforms.Agent;

    /// <summary>Returns the hero's centre in the world for cameras that render the hero's layer; null for others, and without a hero.</summary>
    public static Vector3? FindHeroFor(Camera camera) => camera.CullingMask.Contains(LayerDefine.LAYER_MAIN_PLAYER) ? Center : null;

    private static Vector3? Center => Hero.OrNull() is { } hero ? hero.Position + (Vector3.UnitY * HalfHeight) : null;

    /// <summary>Sets the shader global for the opening that shows the hero. It is zero when there is no hero in front of the camera.</summary>
    /// <param name="pixels">The size of the rendered image in pixels.</param>
    public static void Publish(in ContextStatus status, Vector2 pixels) => ShaderGlobals.SetVector(id, Find(status, pixels));

    /// <summary>Returns the distance along the view direction up to which objects are cut open to show the hero, in metres; 0 without one.</summary>
    public static float EndDistance(Camera camera) => Hero.OrNull() is { } hero ? EndDistance(-Vector3.Transform(hero.Position, camera.ViewMatrix).Z) : 0;

    /// <summary>Returns how far from the camera the opening ends: shortly before the hero, but at least at three quarters of the distance.</summary>
    /// <param name="distance">The distance from the camera to the hero.</param>
    private static float EndDistance(float distance) => MathF.Max(0, MathF.Max(distance - Clearance, distance * 0.75f));

    private static Vector4 Find(in ContextStatus status, Vector2 pixels)
    {
        if (Center is not { } center) return default;
        var clip = Vector4.Transform(Vector4.Transform(center, status.viewMatrix), status.projectionMatrix);
        if (clip.W <= 0) return default;
        var pixel = ((new Vector2(clip.X, clip.Y) / clip.W) + Vector2.One) * pixels / 2;
        float width = HalfWidth * status.projectionMatrix.M22 * pixels.Y / 2 / clip.W;
        return new Vector4(pixel, 1 / width, 1 / EndDistance(clip.W));
    }
}
