using Engine.Rendering;
using KX.Utility;

namespace KX.Game;

/// <summary>The camera that shows the world to the player, for whoever needs to know nothing else of it.</summary>
internal static class WorldCamera
{
    /// <summary>Null while there is none.</summary>
    public static Camera? Current { get; set; }

    public static bool Shows(Vector3 point) => Current && Current!.Sees(point);
}
