namespace KX.Game;

/// <summary>A range of yaw angles in degrees, and the height of an effect whose yaw is in it.</summary>
[Record]
public struct XifengciData
{
    public float minAngle;
    public float maxAngle;
    public float yHeight;

    /// <summary>
    /// Sets the local height of an effect by its yaw, from the first row that covers this angle. Without such a row, nothing changes.
    /// </summary>
    internal static void SetHeight(Transform effect, List<XifengciData> rows)
    {
        float yaw = Mathx.Repeat(effect.EulerAngles.Y, 360);
        foreach (var row in rows)
        {
            if (yaw < row.minAngle || yaw > row.maxAngle) continue;
            effect.LocalPosition = effect.LocalPosition with { Y = row.yHeight };
            return;
        }
    }

    /// <summary>Returns the height of a cone with a base radius and a half angle in degrees. Always finite.</summary>
    internal static float GetConeHeight(float radius, float angle) => radius / MathF.Tan(Math.Clamp(angle, 0.1f, 89.9f) * Mathx.DegreesToRadians);

    /// <summary>Returns a random point of a disc around the origin that faces +z. Points near the centre are more frequent.</summary>
    internal static Vector3 GetRandomPointOnDisc(float radius)
    {
        var (sin, cos) = MathF.SinCos(SharedRandom.Range(0, MathF.Tau));
        float away = SharedRandom.Range(0, radius);
        return new Vector3(away * sin, away * cos, 0);
    }
}
