using KX.Utility;

namespace KX.Entites;

/// <summary>Starts and ends the swimming of an entity when it enters and leaves the water.</summary>
internal sealed class Swimming(MovableEntity entity)
{
    /// <summary>An entity swims only within this distance of the water surface, in metres. The surface is at height 0.</summary>
    private const float MaxSurfaceDistance = 0.5f;

    /// <summary>
    /// The maximum height above its swimming position at which an entity begins to swim, in metres. From higher up, it first drops into the water.
    /// </summary>
    private const float MaxDrop = 0.3f;

    public void Check(Vector3 place)
    {
        if (entity.isSwimming || entity.isFly || entity.isFreeFall || entity.IsJumping() || !IsInWater(place) || place.Y > entity.GetMapHeight(place.X, place.Y, place.Z) + MaxDrop) return;
        entity.SetSwimming(true);
        entity.CallLua("setSwim", true);
    }

    public void Update()
    {
        var place = entity.GetClientPos();
        if (IsInWater(place)) return;
        entity.SetSwimming(false);
        entity.CheckFreeFall(place.X, place.Y, place.Z, -1);
        if (entity.isMainPlayer) entity.CallLua("setSwim", false);
    }

    private bool IsInWater(Vector3 place) => MathF.Abs(place.Y) <= MaxSurfaceDistance && MoveUtil.CheckInWater(entity, place.X, place.Y, place.Z);
}
