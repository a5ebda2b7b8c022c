namespace Engine.Graphics;

/// <summary>The kind of primitives that the indices of a submesh form.</summary>
public enum MeshTopology
{
    Triangles,
    Lines,
    LineStrip,
    Points,
}

/// <summary>The level of detail (LOD) in which a mesh is drawn.</summary>
internal enum MeshDetail : byte
{
    All,
    Far,
    Tiny,
}

/// <summary>A range of a mesh's indices that is drawn with its own material.</summary>
/// <param name="BaseVertex">Added to every index of the range.</param>
public readonly record struct SubMesh(int Start, int Count, int BaseVertex = 0, MeshTopology Topology = MeshTopology.Triangles)
{
    /// <summary>The start of the reduced triangles for shadows and objects that look small. Not used if <see cref="FarCount"/> is 0.</summary>
    public int FarStart { get; init; }

    public int FarCount { get; init; }

    /// <summary>The start of the range with even fewer triangles for smaller objects; <see cref="TinyCount"/> is 0 if there is none.</summary>
    public int TinyStart { get; init; }

    public int TinyCount { get; init; }

    /// <summary>Returns the submesh with its triangles for a level of detail. The caller must choose a level that exists.</summary>
    internal SubMesh In(MeshDetail detail) => detail switch
    {
        MeshDetail.Far => this with { Start = FarStart, Count = FarCount },
        MeshDetail.Tiny => this with { Start = TinyStart, Count = TinyCount },
        _ => this,
    };
}
