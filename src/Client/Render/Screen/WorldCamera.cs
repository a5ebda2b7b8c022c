using Engine.Rendering;
using KX.Utility;

namespace KX.Game;

/// <summary>The camera that shows the world to the player, for code that needs nothing else of the camera system.</summary>
internal static class WorldCamera
{
    /// <summary>The camera that shows the world to the player; null without a world.</summary>
    public static Camera? Current { get; set; }

    public static bool Shows(Vector3 point) => Current && Current!.Sees(point);
}
