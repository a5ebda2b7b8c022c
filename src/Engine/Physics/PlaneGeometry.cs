namespace Engine.Physics;

/// <summary>Geometry of points, edges and flat convex faces: distances and nearest points.</summary>
internal static class PlaneGeometry
{
    /// <summary>The tolerance at the edge of a face, without which a ray could slip through between two faces.</summary>
    public const float Seam = 1e-4f;

    /// <summary>Whether a point in a face's plane lies within the face.</summary>
    public static bool Contains(ReadOnlySpan<Vector3> corners, Vector3 normal, Vector3 point)
    {
        var from = corners[^1];
        foreach (var to in corners)
        {
            var along = to - from;
            float slack = Vector3.Dot(Vector3.Abs(along), Vector3.One) * Seam;
            if (Vector3.Dot(Vector3.Cross(along, point - from), normal) < -slack) return false;
            from = to;
        }

        return true;
    }

    public static Vector3 Nearest(ReadOnlySpan<Vector3> corners, Vector3 normal, Vector3 to, out bool onEdge)
    {
        var foot = to - (normal * Vector3.Dot(to - corners[0], normal));
        onEdge = !Contains(corners, normal, foot);
        if (!onEdge) return foot;

        var best = corners[0];
        var from = corners[^1];
        foreach (var corner in corners)
        {
            var candidate = Mathx.NearestOnSegment(to, from, corner);
            if (Vector3.DistanceSquared(candidate, to) < Vector3.DistanceSquared(best, to)) best = candidate;
            from = corner;
        }

        return best;
    }

    /// <summary>Returns how far a point moves in a direction until it is within a radius of an edge. Infinite if it never comes that near, or
    /// starts nearer.</summary>
    public static float DistanceToEdge(Vector3 origin, Vector3 direction, Vector3 from, Vector3 to, float radius)
    {
        var along = to - from;
        var offset = origin - from;
        float square = along.LengthSquared();
        float pace = Vector3.Dot(along, direction);
        float place = Vector3.Dot(along, offset);
        float a = square - (pace * pace);
        float b = (square * Vector3.Dot(direction, offset)) - (place * pace);
        float c = (square * offset.LengthSquared()) - (place * place) - (radius * radius * square);
        float root = (b * b) - (a * c);
        if (root < 0) return float.PositiveInfinity;

        if (a > 1e-6f * square)
        {
            float side = (-b - MathF.Sqrt(root)) / a;
            place += side * pace;
            if (place > 0 && place < square) return Ahead(side, b);
        }
        else
        {
            // Along the edge: only its ends can be met.
            place = pace > 0 ? -1 : square + 1;
        }

        if (place > 0) offset = origin - to;
        float half = Vector3.Dot(direction, offset);
        float end = (half * half) - offset.LengthSquared() + (radius * radius);
        if (end < 0) return float.PositiveInfinity;
        return Ahead(-half - MathF.Sqrt(end), half);
    }

    /// <summary>Converts the signed distance to an edge into the distance of a hit. An edge behind the start gives infinity, or 0 if the start
    /// still touches it and the direction leads towards it.</summary>
    /// <param name="parting">Negative if the direction leads towards the edge.</param>
    private static float Ahead(float distance, float parting)
    {
        if (distance >= 0) return distance;
        return distance > -Sweep.Touch && parting < 0 ? 0 : float.PositiveInfinity;
    }
}
