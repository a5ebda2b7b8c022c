using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Engine.Physics;

/// <summary>A shape on its way along a straight line: a ray, a sphere or a capsule.</summary>
/// <remarks>
/// All three are one thing: a segment with a radius, of which either may be zero. And a segment that meets a face is a
/// point that meets the body which the face covers when it is drawn back along the segment. So everything comes down to a
/// point that meets a flat face or an edge from a distance, which has an exact answer.
/// </remarks>
internal readonly struct Sweep
{
    /// <summary>Shapes that sink less than this into each other only touch: room for rounding after a move up to a wall.</summary>
    public const float Touch = 0.001f;

    /// <summary>A way that nears a face by less than this per unit runs along it.</summary>
    public const float Parallel = 1e-6f;

    public readonly Vector3 Origin;

    /// <summary>From the origin to the other end of the segment; zero for rays and spheres.</summary>
    public readonly Vector3 Axis;

    public readonly Vector3 Direction;
    public readonly float Radius;
    public readonly float Length;

    /// <summary>The corners of the box around the shape at its start, and one over the direction: what boxes are tested with.</summary>
    public readonly Vector128<float> Lower;
    public readonly Vector128<float> Upper;
    public readonly Vector128<float> Inverse;

    public bool IsRay => Radius == 0 && Axis == Vector3.Zero;

    /// <param name="direction">Of length 1.</param>
    public Sweep(Vector3 origin, Vector3 axis, float radius, Vector3 direction, float length)
    {
        Debug.Assert(MathF.Abs(direction.LengthSquared() - 1) < 1e-3f, "A sweep's direction has the length 1.");
        Origin = origin;
        Axis = axis;
        Radius = radius;
        Direction = direction;
        Length = length;
        Inverse = Invert(direction.AsVector128());
        Lower = (origin + Vector3.Min(axis, Vector3.Zero) - new Vector3(radius)).AsVector128();
        Upper = (origin + Vector3.Max(axis, Vector3.Zero) + new Vector3(radius)).AsVector128();
    }

    /// <summary>The same sweep as it looks from a placement.</summary>
    public Sweep Into(in Placement placement) => new(
        placement.ToLocal(Origin),
        placement.TurnToLocal(Axis) / placement.Scale,
        Radius / placement.Scale,
        placement.TurnToLocal(Direction),
        Length / placement.Scale);

    // ---- Solids ----------------------------------------------------------------------------------------------

    /// <summary>Meets a sphere, a capsule or a box, unless it sinks into it at the start.</summary>
    public void Meet(in Solid solid, ref Impact nearest)
    {
        var meeting = new Meeting(nearest.Distance);
        if (solid.Kind == SolidKind.Box)
        {
            MeetSide(solid, solid.X, solid.Y, solid.Z, ref meeting);
            MeetSide(solid, solid.Y, solid.Z, solid.X, ref meeting);
            MeetSide(solid, solid.Z, solid.X, solid.Y, ref meeting);
        }
        else
        {
            MeetCapsule(solid.Center - solid.Y, solid.Center + solid.Y, Radius + solid.Radius, ref meeting);
        }

        if (meeting.Sunk) return;
        var found = meeting.Grazed.Distance < meeting.First.Distance ? meeting.Grazed : meeting.First;
        if (found.Distance >= nearest.Distance) return;
        found.Point += found.Normal * solid.Radius;
        nearest = found;
    }

    private void MeetSide(in Solid box, Vector3 outward, Vector3 u, Vector3 v, ref Meeting meeting)
    {
        if (Vector3.Dot(outward, Direction) > 0) outward = -outward;
        if (Vector3.Dot(Vector3.Cross(u, v), outward) < 0) v = -v;
        var middle = box.Center + outward;
        MeetFace([middle - u - v, middle + u - v, middle + u + v, middle - u + v], ref meeting);
    }

    private void MeetCapsule(Vector3 from, Vector3 to, float radius, ref Meeting meeting)
    {
        var along = to - from;
        var normal = Vector3.Cross(along, Axis);
        if (normal.LengthSquared() <= 1e-8f * along.LengthSquared() * Axis.LengthSquared())
        {
            // Both stand the same way, as most do, or one is a sphere: what is left behind is a longer segment.
            bool sameWay = Vector3.Dot(along, Axis) >= 0;
            var start = sameWay ? from - Axis : from;
            var end = sameWay ? to : to - Axis;
            if (MeetSegment(start, end, radius, ref meeting)) meeting.First.Point = Mathx.NearestOnSegment(meeting.First.Point, from, to);
            return;
        }

        normal = Vector3.Normalize(normal);
        bool behind = Vector3.Dot(Origin - from, normal) < 0;
        ReadOnlySpan<Vector3> corners = behind ? [to, to - Axis, from - Axis, from] : [from, from - Axis, to - Axis, to];
        float before = meeting.First.Distance, beforeGrazed = meeting.Grazed.Distance;
        MeetRounded(corners, behind ? -normal : normal, radius, ref meeting);
        if (meeting.First.Distance < before) meeting.First.Point = AlongAxis(meeting.First.Point, from, along);
        if (meeting.Grazed.Distance < beforeGrazed) meeting.Grazed.Point = AlongAxis(meeting.Grazed.Point, from, along);
    }

    /// <summary>Meets a segment from a distance. The impact's point lies on the segment.</summary>
    private bool MeetSegment(Vector3 from, Vector3 to, float radius, ref Meeting meeting)
    {
        var nearest = Mathx.NearestOnSegment(Origin, from, to);
        float distance = Vector3.Distance(Origin, nearest);
        if (distance <= radius)
        {
            meeting.Sunk |= distance < radius - Touch;
            return !meeting.Sunk && TouchAt(nearest, ref meeting.First);
        }

        // Begin close to the segment, or the digits that matter are lost over a long way.
        float start = MathF.Max(0, Vector3.Dot(nearest - Origin, Direction) - Vector3.Distance(from, to) - radius);
        float way = start + Flat.DistanceToEdge(Origin + (Direction * start), Direction, from, to, radius);
        if (way >= meeting.First.Distance) return false;
        var center = Origin + (Direction * way);
        var point = Mathx.NearestOnSegment(center, from, to);
        meeting.First = new Impact(way, point, (center - point) / radius);
        return true;
    }

    // ---- Faces -----------------------------------------------------------------------------------------------

    /// <summary>Meets a flat convex face from its front, where its corners run clockwise.</summary>
    public void MeetFace(ReadOnlySpan<Vector3> corners, ref Meeting meeting)
    {
        var normal = Vector3.Cross(corners[1] - corners[0], corners[2] - corners[0]);
        if (Vector3.Dot(normal, Direction) >= 0) return;
        normal = Vector3.Normalize(normal);
        if (Axis == Vector3.Zero) MeetFront(corners, normal, ref meeting);
        else MeetDrawnBack(corners, normal, ref meeting);
    }

    /// <summary>Meets the body that a face covers when it is drawn back along the axis: its two ends and its sides.</summary>
    private void MeetDrawnBack(ReadOnlySpan<Vector3> corners, Vector3 normal, ref Meeting meeting)
    {
        var before = meeting;
        if (Vector3.Dot(normal, Axis) >= 0)
        {
            MeetFront(corners, normal, ref meeting);
        }
        else
        {
            Span<Vector3> end = stackalloc Vector3[corners.Length];
            for (int i = 0; i < corners.Length; i++) end[i] = corners[i] - Axis;
            MeetFront(end, normal, ref meeting);
            if (meeting.First.Distance < before.First.Distance) meeting.First.Point += Axis;
            if (meeting.Grazed.Distance < before.Grazed.Distance) meeting.Grazed.Point += Axis;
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
            before = meeting;
            ReadOnlySpan<Vector3> area = inward ? [to, to - Axis, from - Axis, from] : [from, from - Axis, to - Axis, to];
            if (Vector3.Dot(side, Direction) < 0) MeetFront(area, side, ref meeting);
            if (meeting.First.Distance < before.First.Distance) meeting.First.Point = AlongAxis(meeting.First.Point, from, along);
            if (meeting.Grazed.Distance < before.Grazed.Distance) meeting.Grazed.Point = AlongAxis(meeting.Grazed.Point, from, along);
        }
    }

    private void MeetFront(ReadOnlySpan<Vector3> corners, Vector3 normal, ref Meeting meeting)
    {
        if (Vector3.Dot(Origin - corners[0], normal) >= 0) MeetRounded(corners, normal, Radius, ref meeting);
    }

    /// <summary>Meets a face from a distance. The impact's point lies on the face.</summary>
    private void MeetRounded(ReadOnlySpan<Vector3> corners, Vector3 normal, float radius, ref Meeting meeting)
    {
        float height = Vector3.Dot(Origin - corners[0], normal);
        float nearing = -Vector3.Dot(Direction, normal);
        if (height > radius)
        {
            if (nearing < Parallel) return;
            float way = (height - radius) / nearing;
            if (way >= meeting.First.Distance) return;
            var center = Origin + (Direction * way);
            var foot = center - (normal * radius);
            if (Flat.Contains(corners, normal, foot)) meeting.First = new Impact(way, foot, normal);
            else if (radius > 0) MeetEdges(corners, center, way, radius, ref meeting.First);
            return;
        }

        var nearest = Flat.Nearest(corners, normal, Origin, out bool onEdge);
        float distance = Vector3.Distance(Origin, nearest);
        if (distance < radius - Touch) meeting.Sunk = true;
        else if (distance <= radius) TouchAt(nearest, ref onEdge ? ref meeting.Grazed : ref meeting.First);
        else if (radius > 0) MeetEdges(corners, Origin, 0, radius, ref meeting.Grazed);
    }

    private void MeetEdges(ReadOnlySpan<Vector3> corners, Vector3 center, float way, float radius, ref Impact nearest)
    {
        var from = corners[^1];
        foreach (var to in corners)
        {
            float distance = way + Flat.DistanceToEdge(center, Direction, from, to, radius);
            if (distance < nearest.Distance)
            {
                var at = Origin + (Direction * distance);
                var point = Mathx.NearestOnSegment(at, from, to);
                nearest = new Impact(distance, point, (at - point) / radius);
            }

            from = to;
        }
    }

    /// <summary>What is touched at the start stops the sweep there if the way leads into it.</summary>
    private bool TouchAt(Vector3 point, ref Impact nearest)
    {
        var away = Origin - point;
        if (Vector3.Dot(away, Direction) >= 0) return false;
        nearest = new Impact(0, point, Vector3.Normalize(away));
        return true;
    }

    /// <summary>Takes a point on what an edge left behind back to the edge.</summary>
    private Vector3 AlongAxis(Vector3 point, Vector3 from, Vector3 along)
    {
        var across = Vector3.Cross(Axis, along);
        float part = Vector3.Dot(Vector3.Cross(from - point, along), across) / across.LengthSquared();
        return point + (Axis * part);
    }

    /// <summary>One over each number, and a huge number for zero: infinity times zero would not be a distance.</summary>
    private static Vector128<float> Invert(Vector128<float> values) => Vector128.ConditionalSelect(
        Vector128.LessThan(Vector128.Abs(values), Vector128.Create(1e-20f)),
        Vector128.Create(1e20f),
        Vector128<float>.One / values);
}
