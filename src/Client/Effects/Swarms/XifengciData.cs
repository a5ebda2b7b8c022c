namespace KX.Game;

/// <summary>The height of an effect for a range of its yaw, in degrees.</summary>
[Record]
public struct XifengciData
{
    public float minAngle;
    public float maxAngle;
    public float yHeight;

    /// <summary>Sets the height of an effect from the first row that contains its yaw.</summary>
    internal static void Lift(Transform effect, List<XifengciData> rows)
    {
        float yaw = Mathx.Repeat(effect.EulerAngles.Y, 360);
        foreach (var row in rows)
        {
            if (yaw < row.minAngle || yaw > row.maxAngle) continue;
            effect.LocalPosition = effect.LocalPosition with { Y = row.yHeight };
            return;
        }
    }

    /// <summary>Returns the distance from a disc to the tip of a cone with this half angle in degrees. Always finite.</summary>
    internal static float ApexOf(float radius, float angle) => radius / MathF.Tan(Math.Clamp(angle, 0.1f, 89.9f) * Mathx.DegreesToRadians);

    /// <summary>Returns a random position on an upright disc, most often near its centre.</summary>
    internal static Vector3 PlaceOn(float radius)
    {
        var (sin, cos) = MathF.SinCos(SharedRandom.Range(0, MathF.Tau));
        float away = SharedRandom.Range(0, radius);
        return new Vector3(away * sin, away * cos, 0);
    }
}
