namespace Engine.Physics;

/// <summary>Where something stands, how it is turned, and its size, the same along all axes.</summary>
internal readonly record struct Placement(Vector3 Position, Quaternion Rotation, float Scale)
{
    public Matrix4x4 Matrix => Matrix4x4.CreateScale(Scale) * Matrix4x4.CreateFromQuaternion(Rotation) * Matrix4x4.CreateTranslation(Position);

    public Vector3 ToLocal(Vector3 world) => TurnToLocal(world - Position) / Scale;

    public Vector3 TurnToLocal(Vector3 world) => Vector3.Transform(world, Quaternion.Conjugate(Rotation));

    public Vector3 ToWorld(Vector3 local) => Position + TurnToWorld(local * Scale);

    public Vector3 TurnToWorld(Vector3 local) => Vector3.Transform(local, Rotation);
}
