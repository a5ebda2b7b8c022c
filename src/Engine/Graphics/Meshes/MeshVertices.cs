/*
 * Bundles spans over memory that the creator supplies, so writes land there directly; as a ref
 * struct it can't be kept on the heap, and it doesn't check that the lengths match.
 */
namespace Engine.Graphics;

/// <summary>The attributes of a range of vertices, open for writing.</summary>
public readonly ref struct MeshVertices(Span<Vector3> positions, Span<Vector3> normals, Span<Vector4> tangents, Span<Color32> colors,
    Span<Vector2> uvs, Span<Vector2> uvs1, Span<Vector2> uvs2)
{
    public Span<Vector3> Positions { get; } = positions;

    public Span<Vector3> Normals { get; } = normals;

    public Span<Vector4> Tangents { get; } = tangents;

    public Span<Color32> Colors { get; } = colors;

    public Span<Vector2> Uvs { get; } = uvs;

    public Span<Vector2> Uvs1 { get; } = uvs1;

    public Span<Vector2> Uvs2 { get; } = uvs2;
}
