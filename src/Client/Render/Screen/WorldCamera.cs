using Engine.Rendering;

namespace KX.Game;

/// <summary>The camera that shows the world to the player, for whoever needs to know nothing else of it.</summary>
internal static class WorldCamera
{
    /// <summary>Null while there is none.</summary>
    public static Camera? Current { get; set; }

    public static bool Shows(Vector3 point) => Shows(Current, point);

    /// <summary>Whether a camera has a point in view, though something may stand before it.</summary>
    public static bool Shows(Camera? camera, Vector3 point) => camera && camera.WorldToViewportPoint(point) is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 };
}
