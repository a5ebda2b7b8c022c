namespace Engine.Rendering;

/// <summary>The part of a view whose shadows lie in one map.</summary>
/// <param name="CullingSphere">Encloses the part: centre and radius.</param>
public readonly record struct ShadowSplit(Vector4 CullingSphere)
{
    /// <summary>Takes the world to the picture that the light has of the part.</summary>
    public Matrix4x4 ViewProjection { get; init; }
}
