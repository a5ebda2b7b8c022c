namespace Engine.Physics;

/// <summary>A transformation of position, rotation and uniform scale.</summary>
internal readonly struct Placement(Vector3 position, Quaternion rotation, float scale)
{
    public readonly Vector3 Position = position;
    public readonly Quaternion Rotation = rotation;
    public readonly float Scale = scale;

    // The rotation and its inverse, cached as matrices: every ray near a mesh is transformed to its local space and back.
    private readonly Matrix4x4 turn = Matrix4x4.CreateFromQuaternion(rotation);
    private readonly Matrix4x4 turnBack = Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(rotation));

    public Matrix4x4 Matrix => Matrix4x4.CreateScale(Scale) * turn * Matrix4x4.CreateTranslation(Position);

    /// <summary>The matrix from world to local space: the inverse of <see cref="Matrix"/>.</summary>
    public Matrix4x4 Inverse => Matrix4x4.CreateTranslation(-Position) * turnBack * Matrix4x4.CreateScale(1 / Scale);

    public Vector3 ToLocal(Vector3 world) => TurnToLocal(world - Position) / Scale;

    public Vector3 TurnToLocal(Vector3 world) => Vector3.TransformNormal(world, turnBack);

    public Vector3 ToWorld(Vector3 local) => Position + TurnToWorld(local * Scale);

    public Vector3 TurnToWorld(Vector3 local) => Vector3.TransformNormal(local, turn);
}
