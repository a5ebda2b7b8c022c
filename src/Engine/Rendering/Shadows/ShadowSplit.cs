namespace Engine.Rendering;

/// <summary>The part of a view whose shadows lie in one map.</summary>
/// <param name="CullingSphere">Encloses the part: centre and radius.</param>
public readonly record struct ShadowSplit(Vector4 CullingSphere)
{
    /// <summary>Takes the world to the picture that the light has of the part.</summary>
    public Matrix4x4 ViewProjection { get; init; }

    /// <summary>Whether a box lies wholly in that picture, well off its edge, and with it every place that it could shade.</summary>
    internal bool Holds(Vector3 center, Vector3 extents)
    {
        const float inside = 0.9f;
        var matrix = ViewProjection;
        Vector3 across = new(matrix.M11, matrix.M21, matrix.M31), up = new(matrix.M12, matrix.M22, matrix.M32);
        return MathF.Abs(Vector3.Dot(across, center) + matrix.M41) + Vector3.Dot(Vector3.Abs(across), extents) < inside
            && MathF.Abs(Vector3.Dot(up, center) + matrix.M42) + Vector3.Dot(Vector3.Abs(up), extents) < inside;
    }
}
