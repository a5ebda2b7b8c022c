using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Engine.Physics;

/// <summary>A ray, sphere or capsule that moves along a straight line, and its tests against shapes (continuous collision detection).</summary>
/// <remarks>
/// All three are a segment with a radius; either may be zero. To test a segment against a face, the face is extruded by the segment
/// instead, and tested against a single point (Minkowski difference). So every test is reduced to a point that comes within the radius
/// of a flat face or an edge, which has an exact solution.
/// </remarks>
internal readonly struct Sweep
{
    /// <summary>The overlap up to which shapes only touch. Rounding can leave such an overlap after a move up to a wall.</summary>
    public const float Touch = 0.001f;

    /// <summary>A direction that approaches a face by less than this per unit counts as parallel to it.</summary>
    public const float Parallel = 1e-6f;

    public readonly Vector3 Origin;

    /// <summary>The vector from the origin to the other end of a capsule's centre line; zero for rays and spheres.</summary>
    public readonly Vector3 Axis;

    public readonly Vector3 Direction;
    public readonly float Radius;
    public readonly float Length;

    /// <summary>The lower corner of the bounding box at the start, precomputed for the box tests.</summary>
    public readonly Vector128<float> Lower;
    public readonly Vector128<float> Upper;

    /// <summary>The reciprocal of each component of the direction, precomputed for the box tests.</summary>
    public readonly Vector128<float> Inverse;

    public bool IsRay => Radius == 0 && Axis == Vector3.Zero;

    /// <summary>Creates the sweep of a ray, sphere or capsule over a distance.</summary>
    /// <param name="axis">The vector from one end of the capsule's centre line to the other; zero for a ray or sphere.</param>
    /// <param name="direction">Must have length 1.</param>
    public Sweep(Vector3 origin, Vector3 axis, float radius, Vector3 direction, float length)
    {
        Debug.Assert(MathF.Abs(direction.LengthSquared() - 1) < 1e-3f, "The direction of a sweep has length 1.");
        Origin = origin;
        Axis = axis;
        Radius = radius;
        Direction = direction;
        Length = length;
        Inverse = Invert(direction.AsVector128());
        Lower = (origin + Vector3.Min(axis, Vector3.Zero) - new Vector3(radius)).AsVector128();
        Upper = (origin + Vector3.Max(axis, Vector3.Zero) + new Vector3(radius)).AsVector128();
    }

    /// <summary>Returns the sweep in the local space of a placement.</summary>
    public Sweep Into(in Placement placement) => new(
        placement.ToLocal(Origin),
        placement.TurnToLocal(Axis) / placement.Scale,
        Radius / placement.Scale,
        placement.TurnToLocal(Direction),
        Length / placement.Scale);

    // ---- Solids ----------------------------------------------------------------------------------------------

    /// <summary>Replaces the nearest impact if the sweep hits a shape earlier. Ignores a shape that the sweep overlaps at its start.</summary>
    public void Meet(in Solid solid, ref Impact nearest)
    {
        var hits = new SweepHits(nearest.Distance);
        if (solid.Kind == SolidKind.Box)
        {
            MeetSide(solid, solid.X, solid.Y, solid.Z, ref hits);
            MeetSide(solid, solid.Y, solid.Z, solid.X, ref hits);
            MeetSide(solid, solid.Z, solid.X, solid.Y, ref hits);
        }
        else
        {
            MeetCapsule(solid.Center - solid.Y, solid.Center + solid.Y, Radius + solid.Radius, ref hits);
        }

        if (hits.StartsInside) return;
        var found = hits.Grazed.Distance < hits.First.Distance ? hits.Grazed : hits.First;
        if (found.Distance >= nearest.Distance) return;
        found.Point += found.Normal * solid.Radius;
        nearest = found;
    }

    private void MeetSide(in Solid box, Vector3 outward, Vector3 u, Vector3 v, ref SweepHits hits)
    {
        if (Vector3.Dot(outward, Direction) > 0) outward = -outward;
        if (Vector3.Dot(Vector3.Cross(u, v), outward) < 0) v = -v;
        var middle = box.Center + outward;
        MeetFace([middle - u - v, middle + u - v, middle + u + v, middle - u + v], ref hits);
    }

    private void MeetCapsule(Vector3 from, Vector3 to, float radius, ref SweepHits hits)
    {
        var along = to - from;
        var normal = Vector3.Cross(along, Axis);
        if (normal.LengthSquared() <= 1e-8f * along.LengthSquared() * Axis.LengthSquared())
        {
            // Both axes are parallel, as in most cases, or one shape is a sphere: the extruded shape is a longer segment.
            bool sameWay = Vector3.Dot(along, Axis) >= 0;
            var start = sameWay ? from - Axis : from;
            var end = sameWay ? to : to - Axis;
            if (MeetSegment(start, end, radius, ref hits)) hits.First.Point = Mathx.NearestOnSegment(hits.First.Point, from, to);
            return;
        }

        normal = Vector3.Normalize(normal);
        bool behind = Vector3.Dot(Origin - from, normal) < 0;
        ReadOnlySpan<Vector3> corners = behind ? [to, to - Axis, from - Axis, from] : [from, from - Axis, to - Axis, to];
        float before = hits.First.Distance, beforeGrazed = hits.Grazed.Distance;
        MeetRounded(corners, behind ? -normal : normal, radius, ref hits);
        if (hits.First.Distance < before) hits.First.Point = AlongAxis(hits.First.Point, from, along);
        if (hits.Grazed.Distance < beforeGrazed) hits.Grazed.Point = AlongAxis(hits.Grazed.Point, from, along);
    }

    /// <summary>Tests whether the sweep's origin hits a capsule around a segment. Returns whether this is the nearest hit so far.</summary>
    /// <remarks>The impact's point lies on the segment, not on the surface of the capsule.</remarks>
    private bool MeetSegment(Vector3 from, Vector3 to, float radius, ref SweepHits hits)
    {
        var nearest = Mathx.NearestOnSegment(Origin, from, to);
        float distance = Vector3.Distance(Origin, nearest);
        if (distance <= radius)
        {
            hits.StartsInside |= distance < radius - Touch;
            return !hits.StartsInside && TouchAt(nearest, ref hits.First);
        }

        // Start close to the segment: over a long distance, floats would lose the precision needed here.
        float start = MathF.Max(0, Vector3.Dot(nearest - Origin, Direction) - Vector3.Distance(from, to) - radius);
        float travelled = start + PlaneGeometry.DistanceToEdge(Origin + (Direction * start), Direction, from, to, radius);
        if (travelled >= hits.First.Distance) return false;
        var center = Origin + (Direction * travelled);
        var point = Mathx.NearestOnSegment(center, from, to);
        hits.First = new Impact(travelled, point, (center - point) / radius);
        return true;
    }

    // ---- Faces -----------------------------------------------------------------------------------------------

    /// <summary>Tests whether the sweep hits a flat convex face from its front, where its vertices run clockwise.</summary>
    public void MeetFace(ReadOnlySpan<Vector3> corners, ref SweepHits hits)
    {
        var normal = Vector3.Cross(corners[1] - corners[0], corners[2] - corners[0]);
        if (Vector3.Dot(normal, Direction) >= 0) return;
        normal = Vector3.Normalize(normal);
        if (Axis == Vector3.Zero) MeetFront(corners, normal, ref hits);
        else MeetExtruded(corners, normal, ref hits);
    }

    /// <summary>Tests a moving capsule against a face. The face is extruded back along <see cref="Axis"/>, so that only
    /// <see cref="Origin"/> has to be tested.</summary>
    private void MeetExtruded(ReadOnlySpan<Vector3> corners, Vector3 normal, ref SweepHits hits)
    {
        var before = hits;
        if (Vector3.Dot(normal, Axis) >= 0)
        {
            MeetFront(corners, normal, ref hits);
        }
        else
        {
            Span<Vector3> end = stackalloc Vector3[corners.Length];
            for (int i = 0; i < corners.Length; i++) end[i] = corners[i] - Axis;
            MeetFront(end, normal, ref hits);
            if (hits.First.Distance < before.First.Distance) hits.First.Point += Axis;
            if (hits.Grazed.Distance < before.Grazed.Distance) hits.Grazed.Point += Axis;
        }

        for (int i = 0; i < corners.Length; i++)
        {
            var from = corners[i];
            var to = corners[i + 1 == corners.Length ? 0 : i + 1];
            var along = to - from;
            var side = Vector3.Cross(along, Axis);
            if (side.LengthSquared() <= 1e-8f * along.LengthSquared() * Axis.LengthSquared()) continue;
            side = Vector3.Normalize(side);
            bool inward = Vector3.Dot(side, Vector3.Cross(normal, along)) > 0;
            if (inward) side = -side;
            before = hits;
            ReadOnlySpan<Vector3> area = inward ? [to, to - Axis, from - Axis, from] : [from, from - Axis, to - Axis, to];
            if (Vector3.Dot(side, Direction) < 0) MeetFront(area, side, ref hits);
            if (hits.First.Distance < before.First.Distance) hits.First.Point = AlongAxis(hits.First.Point, from, along);
            if (hits.Grazed.Distance < before.Grazed.Distance) hits.Grazed.Point = AlongAxis(hits.Grazed.Point, from, along);
        }
    }

    private void MeetFront(ReadOnlySpan<Vector3> corners, Vector3 normal, ref SweepHits hits)
    {
        if (Vector3.Dot(Origin - corners[0], normal) >= 0) MeetRounded(corners, normal, Radius, ref hits);
    }

    /// <summary>Tests whether the sweep's origin comes within a radius of a face. The impact's point lies on the face.</summary>
    private void MeetRounded(ReadOnlySpan<Vector3> corners, Vector3 normal, float radius, ref SweepHits hits)
    {
        float height = Vector3.Dot(Origin - corners[0], normal);
        float nearing = -Vector3.Dot(Direction, normal);
        if (height > radius)
        {
            if (nearing < Parallel) return;
            float travelled = (height - radius) / nearing;
            if (travelled >= hits.First.Distance) return;
            var center = Origin + (Direction * travelled);
            var foot = center - (normal * radius);
            if (PlaneGeometry.Contains(corners, normal, foot)) hits.First = new Impact(travelled, foot, normal);
            else if (radius > 0) MeetEdges(corners, center, travelled, radius, ref hits.First);
            return;
        }

        var nearest = PlaneGeometry.Nearest(corners, normal, Origin, out bool onEdge);
        float distance = Vector3.Distance(Origin, nearest);
        if (distance < radius - Touch) hits.StartsInside = true;
        else if (distance <= radius) TouchAt(nearest, ref onEdge ? ref hits.Grazed : ref hits.First);
        else if (radius > 0) MeetEdges(corners, Origin, 0, radius, ref hits.Grazed);
    }

    private void MeetEdges(ReadOnlySpan<Vector3> corners, Vector3 center, float travelled, float radius, ref Impact nearest)
    {
        var from = corners[^1];
        foreach (var to in corners)
        {
            float distance = travelled + PlaneGeometry.DistanceToEdge(center, Direction, from, to, radius);
            if (distance < nearest.Distance)
            {
                var at = Origin + (Direction * distance);
                var point = Mathx.NearestOnSegment(at, from, to);
                nearest = new Impact(distance, point, (at - point) / radius);
            }

            from = to;
        }
    }

    /// <summary>Registers a hit at distance 0 with a point that the sweep touches at its start. False if the sweep moves away from it.</summary>
    private bool TouchAt(Vector3 point, ref Impact nearest)
    {
        var away = Origin - point;
        if (Vector3.Dot(away, Direction) >= 0) return false;
        nearest = new Impact(0, point, Vector3.Normalize(away));
        return true;
    }

    /// <summary>Converts a hit point on the area extruded from an edge into the contact point on the edge itself, along the capsule's axis.</summary>
    /// <param name="from">The start of the edge.</param>
    /// <param name="along">The vector from the start of the edge to its end.</param>
    private Vector3 AlongAxis(Vector3 point, Vector3 from, Vector3 along)
    {
        var across = Vector3.Cross(Axis, along);
        float part = Vector3.Dot(Vector3.Cross(from - point, along), across) / across.LengthSquared();
        return point + (Axis * part);
    }

    /// <summary>Returns the reciprocal of each number. For 0 it is a huge number, since infinity times zero would be NaN.</summary>
    private static Vector128<float> Invert(Vector128<float> values) => Vector128.ConditionalSelect(
        Vector128.LessThan(Vector128.Abs(values), Vector128.Create(1e-20f)),
        Vector128.Create(1e20f),
        Vector128<float>.One / values);
}
