namespace Engine.Rendering;

/// <summary>One cascade of a shadow map: the part of the view that it covers.</summary>
/// <param name="CullingSphere">The bounding sphere: centre and radius.</param>
public readonly record struct ShadowSplit(Vector4 CullingSphere)
{
    /// <summary>Transforms from world space to the light's clip space.</summary>
    public Matrix4x4 ViewProjection { get; init; }

    /// <summary>Whether a box, and so its shadow, lies completely in the cascade as seen from the light, with a margin.</summary>
    internal bool Holds(Vector3 center, Vector3 extents)
    {
        const float inside = 0.9f;
        var matrix = ViewProjection;
        Vector3 across = new(matrix.M11, matrix.M21, matrix.M31), up = new(matrix.M12, matrix.M22, matrix.M32);
        return MathF.Abs(Vector3.Dot(across, center) + matrix.M41) + Vector3.Dot(Vector3.Abs(across), extents) < inside
            && MathF.Abs(Vector3.Dot(up, center) + matrix.M42) + Vector3.Dot(Vector3.Abs(up), extents) < inside;
    }
}
