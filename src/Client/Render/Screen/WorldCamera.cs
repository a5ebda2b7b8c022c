using Engine.Physics;
using Engine.Rendering;
using KX.Const;
using KX.Utility;

namespace KX.Game;

/// <summary>The camera that shows the world to the player, for code that needs nothing else of the camera system.</summary>
internal static class WorldCamera
{
    private static readonly LayerMask walls = LayerMask.Of(LayerDefine.LAYER_GROUND);

    /// <summary>The camera that shows the world to the player; null without a world.</summary>
    public static Camera? Current { get; set; }

    public static bool Shows(Vector3 point) => Current && Current!.Sees(point);

    /// <summary>Whether the ground or a wall is between the camera and a position. Small objects, such as posts, don't count.</summary>
    public static bool IsHidden(Vector3 point)
    {
        if (!Current) return false;
        var eye = Current!.Transform.Position;
        return PhysicsWorld.Raycast(eye, point - eye, Vector3.Distance(eye, point), walls, out _);
    }
}
