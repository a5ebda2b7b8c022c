namespace Engine.Graphics;

/// <summary>What the corners of a mesh make up.</summary>
public enum MeshTopology
{
    Triangles,
    Lines,
    LineStrip,
    Points,
}

/// <summary>A range of corners that is drawn with a material of its own.</summary>
/// <param name="BaseVertex">Added to every index of the range.</param>
public readonly record struct SubMesh(int Start, int Count, int BaseVertex = 0, MeshTopology Topology = MeshTopology.Triangles)
{
    /// <summary>A second range, which shows the same with fewer triangles from afar; empty without one.</summary>
    public int FarStart { get; init; }

    public int FarCount { get; init; }

    internal SubMesh Far => this with { Start = FarStart, Count = FarCount };
}
