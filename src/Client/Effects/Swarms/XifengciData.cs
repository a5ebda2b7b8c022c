namespace KX.Game;

/// <summary>How high an effect stands when it faces a way between two angles.</summary>
[Record]
public struct XifengciData
{
    public float minAngle;
    public float maxAngle;
    public float yHeight;

    /// <summary>Gives an effect the height of the first row that fits the way it faces.</summary>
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

    /// <summary>The distance at which a cone that opens by an angle to each side is as wide as a disc; never without end.</summary>
    internal static float ApexOf(float radius, float angle) => radius / MathF.Tan(Math.Clamp(angle, 0.1f, 89.9f) * Mathx.DegreesToRadians);

    /// <summary>A chance place on a disc that stands upright, most of them near its middle.</summary>
    internal static Vector3 PlaceOn(float radius)
    {
        var (sin, cos) = MathF.SinCos(SharedRandom.Range(0, MathF.Tau));
        float away = SharedRandom.Range(0, radius);
        return new Vector3(away * sin, away * cos, 0);
    }
}
