/*
 * Cuts an outline with holes into convex polygons in three stages: holes are spliced into the
 * outer outline through bridges, the single outline is clipped into triangles, and triangles are
 * merged while the result stays convex. TryCut runs them in this order because clipping walks one
 * closed outline and merging needs parts that share edges. The side tests in between rely on the
 * area lying to the right of an outline, so the outer one runs clockwise and holes run
 * counterclockwise. They compare signs without a tolerance, and a stage that finds no valid bridge
 * or ear makes TryCut return false.
 */
namespace Engine.Navigation.Building;

/// <summary>Decomposes a polygon with holes into few convex polygons.</summary>
internal static class ConvexParts
{
    /// <summary>
    /// Cuts a clockwise outline with counterclockwise holes into clockwise convex polygons. False when the outlines intersect or enclose no area.
    /// </summary>
    public static bool TryCut(List<List<GridPoint>> outlines, out List<List<GridPoint>> parts)
    {
        parts = [];
        // The sign of the area tells the outer outline from holes. An outline with area 0 lands in
        // neither list and plays no further part.
        var outer = outlines.Where(static outline => Area(outline) > 0).ToList();
        var holes = outlines.Where(static outline => Area(outline) < 0).OrderBy(static hole => hole.Min(static point => point.X)).ToList();
        if (outer.Count != 1) return false;

        var shape = outer[0];
        // Each bridge replaces shape, so a later hole may connect to the corners of an earlier
        // one. Only holes still waiting are passed as others, since merged ones are already tested
        // as part of shape.
        for (int i = 0; i < holes.Count; i++)
            if (!TryBridgeHole(ref shape, holes[i], holes[(i + 1)..])) return false;
        // When clipping fails, parts keeps the triangles cut so far, so its content counts only if
        // the result is true.
        if (!TryClipEars(shape, parts)) return false;
        MergeParts(parts);
        return true;
    }

    /// <summary>
    /// Sums a fan of signed triangles from the first corner. In a concave outline, those outside
    /// count negatively and cancel out. Callers use only the sign.
    /// </summary>
    private static long Area(List<GridPoint> outline)
    {
        long sum = 0;
        for (int i = 1; i + 1 < outline.Count; i++) sum += GridPoint.Turn(outline[0], outline[i], outline[i + 1]);
        return sum;
    }

    // ---- Removing holes --------------------------------------------------------------------------------------

    /// <summary>
    /// Connects a hole with the outer outline by a bridge, so that they form one outline. Returns false if every bridge would cross an outline.
    /// </summary>
    /// <param name="others">The holes that are not merged yet.</param>
    private static bool TryBridgeHole(ref List<GridPoint> shape, List<GridPoint> hole, List<List<GridPoint>> others)
    {
        long nearest = long.MaxValue;
        int at = -1, from = -1;
        for (int h = 0; h < hole.Count; h++)
        {
            for (int s = 0; s < shape.Count; s++)
            {
                long distance = hole[h].DistanceSquaredTo(shape[s]);
                // The cheap distance test comes first. The bridge must then leave into the area at
                // both ends.
                if (distance >= nearest || !BeginsInside(shape, s, hole[h]) || !BeginsInside(hole, h, shape[s])) continue;
                if (Crosses(shape, shape[s], hole[h]) || Crosses(hole, shape[s], hole[h])) continue;
                // A lambda can't capture a ref parameter, so the corner is copied first.
                var start = shape[s];
                if (others.Any(other => Crosses(other, start, hole[h]))) continue;
                nearest = distance;
                at = s;
                from = h;
            }
        }

        if (at < 0) return false;
        // Both ends of the bridge appear twice, hence the 2 extra places. With shape A B C D, hole
        // P Q R, at = 1 and from = 2, the result is A B R P Q R B C D.
        var opened = new List<GridPoint>(shape.Count + hole.Count + 2);
        opened.AddRange(shape[..(at + 1)]);
        for (int i = 0; i <= hole.Count; i++) opened.Add(hole[(from + i) % hole.Count]);
        opened.AddRange(shape[at..]);
        shape = opened;
        return true;
    }

    /// <summary>Whether a line from a vertex of an outline to a point begins inside the area, which is to the right of the outline.</summary>
    private static bool BeginsInside(List<GridPoint> line, int corner, GridPoint to)
    {
        var at = line[corner];
        // The hole touches the outline here, so the bridge has no length and no direction to test.
        if (at == to) return true;
        var before = line[(corner + line.Count - 1) % line.Count];
        var after = line[(corner + 1) % line.Count];
        bool afterSide = GridPoint.Turn(at, after, to) >= 0;
        bool beforeSide = GridPoint.Turn(before, at, to) >= 0;
        // At a convex corner the line must be to the right of both edges; at a reflex one, either
        // is enough. Running along an edge counts as inside.
        return GridPoint.Turn(before, at, after) >= 0 ? afterSide && beforeSide : afterSide || beforeSide;
    }

    private static bool Crosses(List<GridPoint> line, GridPoint from, GridPoint to)
    {
        var a = line[^1];
        foreach (var b in line)
        {
            if (Meet(a, b, from, to)) return true;
            a = b;
        }

        return false;
    }

    /// <summary>Whether two segments touch anywhere but in a common end point.</summary>
    private static bool Meet(GridPoint a, GridPoint b, GridPoint from, GridPoint to)
    {
        if (a == from || a == to || b == from || b == to)
        {
            // From a common end point they may still overlap.
            var end = a == from || a == to ? a : b;
            var one = a == end ? b : a;
            var other = from == end ? to : from;
            // From (0,0), segments to (4,0) and (2,0) overlap, but those to (4,0) and (-2,0) only
            // touch. Two identical segments count as overlapping, which IsEar has to exempt.
            return one != end && other != end && GridPoint.Turn(end, one, other) == 0 && IsSameWay(end, one, other);
        }

        long sideA = GridPoint.Turn(from, to, a), sideB = GridPoint.Turn(from, to, b);
        long sideFrom = GridPoint.Turn(a, b, from), sideTo = GridPoint.Turn(a, b, to);
        // Multiplying signs instead of the values themselves can't overflow.
        if (Math.Sign(sideA) * Math.Sign(sideB) < 0 && Math.Sign(sideFrom) * Math.Sign(sideTo) < 0) return true;
        return (sideA == 0 && IsBetween(from, to, a)) || (sideB == 0 && IsBetween(from, to, b))
            || (sideFrom == 0 && IsBetween(a, b, from)) || (sideTo == 0 && IsBetween(a, b, to));
    }

    private static bool IsSameWay(GridPoint from, GridPoint one, GridPoint other) =>
        ((long)(one.X - from.X) * (other.X - from.X)) + ((long)(one.Z - from.Z) * (other.Z - from.Z)) > 0;

    /// <summary>
    /// This only checks the bounding box, which is sufficient because callers have already found
    /// the point to be on the line.
    /// </summary>
    private static bool IsBetween(GridPoint a, GridPoint b, GridPoint point) =>
        Math.Min(a.X, b.X) <= point.X && point.X <= Math.Max(a.X, b.X) && Math.Min(a.Z, b.Z) <= point.Z && point.Z <= Math.Max(a.Z, b.Z);

    // ---- Triangulation ---------------------------------------------------------------------------------------

    private static bool TryClipEars(List<GridPoint> shape, List<List<GridPoint>> triangles)
    {
        // Without holes, shape is the caller's own list, so corners are removed from a copy.
        var left = new List<GridPoint>(shape);
        while (left.Count > 3)
        {
            long shortest = long.MaxValue;
            int ear = -1;
            for (int i = 0; i < left.Count; i++)
            {
                var before = left[(i + left.Count - 1) % left.Count];
                var after = left[(i + 1) % left.Count];
                long length = before.DistanceSquaredTo(after);
                // Prefers the shortest cut. IsEar walks the whole outline, so it runs only for
                // candidates that would win.
                if (length < shortest && IsEar(left, i))
                {
                    shortest = length;
                    ear = i;
                }
            }

            if (ear < 0) return false;
            AddTriangle(triangles, left[(ear + left.Count - 1) % left.Count], left[ear], left[(ear + 1) % left.Count]);
            left.RemoveAt(ear);
        }

        AddTriangle(triangles, left[0], left[1], left[2]);
        return true;
    }

    private static bool IsEar(List<GridPoint> shape, int corner)
    {
        int count = shape.Count;
        int before = (corner + count - 1) % count, after = (corner + 1) % count;
        var (a, b, c) = (shape[before], shape[corner], shape[after]);
        long turn = GridPoint.Turn(a, b, c);
        if (turn < 0) return false;

        // A vertex on a straight line, or at the end of a bridge edge, is removed without a triangle.
        if (turn == 0) return true;
        // Bridges repeat points, so the cut is also checked to start inside the area at both of
        // its ends.
        if (!BeginsInside(shape, before, c) || !BeginsInside(shape, after, a)) return false;
        for (int i = 0; i < count; i++)
        {
            int next = (i + 1) % count;
            if (i == corner || next == corner) continue;
            // An edge equal to the cut in either direction is allowed, although Meet reports it as
            // an overlap.
            if (Meet(shape[i], shape[next], a, c) && !(shape[i] == c && shape[next] == a) && !(shape[i] == a && shape[next] == c)) return false;
        }

        return true;
    }

    private static void AddTriangle(List<List<GridPoint>> triangles, GridPoint a, GridPoint b, GridPoint c)
    {
        // Flat triangles are dropped here, so corners on a straight line can be clipped like any
        // other ear.
        if (GridPoint.Turn(a, b, c) > 0) triangles.Add([a, b, c]);
    }

    // ---- Merging triangles -----------------------------------------------------------------------------------

    /// <summary>Merges neighbouring polygons as long as the result is convex, those with the longest common edge first.</summary>
    private static void MergeParts(List<List<GridPoint>> parts)
    {
        while (true)
        {
            long longest = 0;
            (int One, int Other, List<GridPoint>? Joined) best = default;
            for (int i = 0; i < parts.Count; i++)
            {
                for (int j = i + 1; j < parts.Count; j++)
                {
                    if (FindCommon(parts[i], parts[j]) is not { } common) continue;
                    long length = parts[i][common.One].DistanceSquaredTo(parts[i][(common.One + 1) % parts[i].Count]);
                    // Combine is tried only for an edge longer than the best so far.
                    if (length <= longest || Combine(parts[i], parts[j], common) is not { } joined) continue;
                    longest = length;
                    best = (i, j, joined);
                }
            }

            if (best.Joined is null) return;
            parts[best.One] = best.Joined;
            // Other is greater than One, so removing it doesn't shift the merged polygon.
            parts.RemoveAt(best.Other);
        }
    }

    /// <summary>
    /// Both polygons run clockwise, so a common edge has opposite directions in them. The result
    /// holds the index where it starts in each.
    /// </summary>
    private static (int One, int Other)? FindCommon(List<GridPoint> one, List<GridPoint> other)
    {
        for (int i = 0; i < one.Count; i++)
            for (int j = 0; j < other.Count; j++)
                if (one[i] == other[(j + 1) % other.Count] && one[(i + 1) % one.Count] == other[j]) return (i, j);
        return null;
    }

    private static List<GridPoint>? Combine(List<GridPoint> one, List<GridPoint> other, (int One, int Other) common)
    {
        var joined = new List<GridPoint>(one.Count + other.Count - 2);
        // Skipping the edge's start in both lists keeps its two ends once each: P Q R and Q P S
        // with common edge PQ give Q R P S.
        for (int i = 1; i < one.Count; i++) joined.Add(one[(common.One + i) % one.Count]);
        for (int i = 1; i < other.Count; i++) joined.Add(other[(common.Other + i) % other.Count]);
        for (int i = 0; i < joined.Count; i++)
            if (GridPoint.Turn(joined[i], joined[(i + 1) % joined.Count], joined[(i + 2) % joined.Count]) < 0) return null;
        return joined;
    }
}
