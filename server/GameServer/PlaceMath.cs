using GameServer.Messages;

namespace GameServer;

/// <summary>Geometry helpers for positions and headings.</summary>
internal static class PlaceMath
{
    extension(Place place)
    {
        public Vector2 Spot => new(place.X, place.Z);

        public bool IsFinite => float.IsFinite(place.X) && float.IsFinite(place.Y) && float.IsFinite(place.Z) && float.IsFinite(place.Yaw);

        public float DistanceTo(Place other) => Vector3.Distance(new(place.X, place.Y, place.Z), new(other.X, other.Y, other.Z));
    }

    public static void Deconstruct(this Vector2 spot, out float x, out float z) => (x, z) = (spot.X, spot.Y);

    /// <summary>Returns the yaw of a direction, from -180 to 180 degrees: 0 is north (z), 90 east (x).</summary>
    public static float YawFromDirection(Vector2 direction) => MathF.Atan2(direction.X, direction.Y) * Mathx.RadiansToDegrees;

    public static Vector2 DirectionFromYaw(float yaw) => new(MathF.Sin(yaw * Mathx.DegreesToRadians), MathF.Cos(yaw * Mathx.DegreesToRadians));

    /// <summary>Returns the angle between two yaws, from 0 to 180 degrees.</summary>
    public static float AngleBetween(float yaw, float other) => MathF.Abs(Mathx.DeltaAngle(yaw, other));

    /// <summary>Returns the position after a movement towards <paramref name="to"/> by at most the maximum distance.</summary>
    public static Vector2 MoveTowards(Vector2 from, Vector2 to, float maxDistance)
    {
        float distance = Vector2.Distance(from, to);
        return distance <= maxDistance ? to : from + ((to - from) * (maxDistance / distance));
    }
}
