namespace Engine.Graphics;

/// <summary>What the corners of a mesh make up.</summary>
public enum MeshTopology
{
    Triangles,
    Lines,
    LineStrip,
    Points,
}

/// <summary>How much of a mesh is drawn.</summary>
internal enum MeshDetail : byte
{
    All,
    Far,
    Tiny,
}

/// <summary>A range of corners that is drawn with a material of its own.</summary>
/// <param name="BaseVertex">Added to every index of the range.</param>
public readonly record struct SubMesh(int Start, int Count, int BaseVertex = 0, MeshTopology Topology = MeshTopology.Triangles)
{
    /// <summary>A second range, which shows the same with fewer triangles from afar; empty without one.</summary>
    public int FarStart { get; init; }

    public int FarCount { get; init; }

    /// <summary>A third one, for what is hardly more than a speck.</summary>
    public int TinyStart { get; init; }

    public int TinyCount { get; init; }

    /// <summary>The range to draw.</summary>
    internal SubMesh In(MeshDetail detail) => detail switch
    {
        MeshDetail.Far => this with { Start = FarStart, Count = FarCount },
        MeshDetail.Tiny => this with { Start = TinyStart, Count = TinyCount },
        _ => this,
    };
}
