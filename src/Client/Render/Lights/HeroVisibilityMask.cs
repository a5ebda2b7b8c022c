using Engine.Graphics;
using Engine.Rendering;
using KX.Const;
using KX.Core;

namespace CustomPipeline;

/// <summary>An opening in the image in front of the hero, in which shaders discard objects such as posts and trunks that would hide the hero.</summary>
internal static class HeroVisibilityMask
{
    /// <summary>In metres: the height of the hero's centre, half the width of the opening, and how close to the hero objects stay complete.</summary>
    private const float HalfHeight = 1.1f, HalfWidth = 0.75f, Around = 0.9f;

    private static readonly PropertyId id = "_HeroSight";

    private static Transform? Hero => HeroTransforms.IsInCutscene ? null : HeroTransforms.Agent;

    /// <summary>Returns the hero's centre for cameras that render the hero; null for others, such as those of the interface.</summary>
    public static Vector3? FollowedBy(Camera camera) => camera.CullingMask.Contains(LayerDefine.LAYER_MAIN_PLAYER) ? Middle : null;

    private static Vector3? Middle => Hero.OrNull() is { } hero ? hero.Position + (Vector3.UnitY * HalfHeight) : null;

    /// <param name="pixels">The size of the rendered image.</param>
    public static void Publish(in ContextStatus status, Vector2 pixels) => ShaderGlobals.SetVector(id, Find(status, pixels));

    /// <summary>Returns the distance from the camera at which the opening ends, along the view direction; 0 without a hero.</summary>
    public static float EndFor(Camera camera) => Hero.OrNull() is { } hero ? EndFor(-Vector3.Transform(hero.Position, camera.ViewMatrix).Z) : 0;

    /// <summary>Ends shortly before the hero. When the camera is close behind the hero, three quarters of the distance stay open.</summary>
    private static float EndFor(float distance) => MathF.Max(0, MathF.Max(distance - Around, distance * 0.75f));

    private static Vector4 Find(in ContextStatus status, Vector2 pixels)
    {
        if (Middle is not { } middle) return default;
        var place = Vector4.Transform(Vector4.Transform(middle, status.viewMatrix), status.projectionMatrix);
        if (place.W <= 0) return default;
        var at = ((new Vector2(place.X, place.Y) / place.W) + Vector2.One) * pixels / 2;
        float width = HalfWidth * status.projectionMatrix.M22 * pixels.Y / 2 / place.W;
        return new Vector4(at, 1 / width, 1 / EndFor(place.W));
    }
}
