namespace Crafts.Shapes;

/// <summary>Functions for closed polygons on a plane.</summary>
internal static class Outline
{
    /// <summary>Returns the area, positive for a counter-clockwise polygon.</summary>
    public static float SignedArea(ReadOnlySpan<Vector2> outline)
    {
        float area = 0;
        for (int i = 0; i < outline.Length; i++) area += Cross(outline[i], outline[(i + 1) % outline.Length]);
        return area / 2;
    }

    /// <summary>Divides a polygon, which may be concave, into triangles by ear clipping. Returns the indices of their corners.</summary>
    public static List<(int A, int B, int C)> Triangulate(ReadOnlySpan<Vector2> outline)
    {
        var triangles = new List<(int, int, int)>();
        var left = Enumerable.Range(0, outline.Length).ToList();
        float turn = MathF.Sign(SignedArea(outline));
        while (left.Count > 3)
        {
            int ear = FindEar(outline, left, turn);
            triangles.Add((left[(ear + left.Count - 1) % left.Count], left[ear], left[(ear + 1) % left.Count]));
            left.RemoveAt(ear);
        }

        if (left.Count == 3) triangles.Add((left[0], left[1], left[2]));
        return triangles;
    }

    /// <summary>Returns the index in the list of a corner that can be cut off without touching the rest of the polygon.</summary>
    /// <param name="left">The corners that aren't cut off yet, as indices into the outline.</param>
    /// <param name="turn">1 for a counter-clockwise polygon, -1 for a clockwise one.</param>
    private static int FindEar(ReadOnlySpan<Vector2> outline, List<int> left, float turn)
    {
        for (int i = 0; i < left.Count; i++)
        {
            var (a, b, c) = (outline[left[(i + left.Count - 1) % left.Count]], outline[left[i]], outline[left[(i + 1) % left.Count]]);
            if (Cross(b - a, c - b) * turn <= 0) continue;
            bool isFree = true;
            foreach (int other in left)
            {
                var point = outline[other];
                if (point == a || point == b || point == c) continue;
                if (Cross(b - a, point - a) * turn >= 0 && Cross(c - b, point - b) * turn >= 0 && Cross(a - c, point - c) * turn >= 0) isFree = false;
            }

            if (isFree) return i;
        }

        // A self-intersecting polygon may have no ear: any corner is cut off then, so that the loop ends.
        return 0;
    }

    private static float Cross(Vector2 a, Vector2 b) => (a.X * b.Y) - (a.Y * b.X);
}
