namespace Crafts.Shapes;

/// <summary>Closed outlines on a plane.</summary>
internal static class Outline
{
    /// <summary>Positive when the corners go against the clock.</summary>
    public static float SignedArea(ReadOnlySpan<Vector2> outline)
    {
        float area = 0;
        for (int i = 0; i < outline.Length; i++) area += Cross(outline[i], outline[(i + 1) % outline.Length]);
        return area / 2;
    }

    /// <summary>Cuts an outline, which may have bays, into triangles by the numbers of its corners.</summary>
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

    /// <summary>A corner that can be cut off without touching the rest.</summary>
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

        // An outline that crosses itself has no proper ear: any corner will do, so that the work ends.
        return 0;
    }

    private static float Cross(Vector2 a, Vector2 b) => (a.X * b.Y) - (a.Y * b.X);
}
