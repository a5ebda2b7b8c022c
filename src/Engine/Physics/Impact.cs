namespace Engine.Physics;

/// <summary>Where a sweep meets something, and the direction from there to the sweep.</summary>
internal struct Impact(float distance, Vector3 point, Vector3 normal)
{
    public float Distance = distance;
    public Vector3 Point = point;
    public Vector3 Normal = normal;

    /// <summary>The triangle of a mesh that was met.</summary>
    public int Triangle = -1;
}

/// <summary>What a sweep finds on one collider, face by face.</summary>
internal struct Meeting(float length)
{
    public Impact First = new(length, default, default);

    /// <summary>The edge of a face that the sweep is level with from its start on. On a surface that the sweep sinks into,
    /// these are only the seams between its triangles.</summary>
    public Impact Grazed = new(length, default, default);

    /// <summary>The sweep sinks into some face at its start.</summary>
    public bool Sunk;
}
