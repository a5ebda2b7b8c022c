namespace Engine.Physics;

/// <summary>A hit of a sweep. The normal points from the surface to the moving shape.</summary>
internal struct Impact(float distance, Vector3 point, Vector3 normal)
{
    public float Distance = distance;
    public Vector3 Point = point;
    public Vector3 Normal = normal;

    /// <summary>The index of the triangle that was hit, in the order of <see cref="CollisionMesh.Indices"/>; -1 for other shapes.</summary>
    public int Triangle = -1;
}

/// <summary>The hits of a sweep on one collider, collected face by face.</summary>
internal struct SweepHits(float length)
{
    public Impact First = new(length, default, default);

    /// <summary>The nearest hit on an edge of a face, if the shape starts beside that face but already touches its plane. Ignored if
    /// <see cref="StartsInside"/> is true: the edge may then be only a seam between two triangles.</summary>
    public Impact Grazed = new(length, default, default);

    /// <summary>Whether the sweep overlaps a face at its start.</summary>
    public bool StartsInside;
}
