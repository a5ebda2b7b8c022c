using Engine.Rendering;

namespace KX.Game;

/// <summary>The camera that shows the world to the player, for whoever needs to know nothing else of it.</summary>
public static class WorldCamera
{
    /// <summary>Null while there is none.</summary>
    public static Camera? Current { get; set; }
}
