namespace Engine.Graphics;

/// <summary>The parts of a mesh that have to be uploaded or recomputed.</summary>
[Flags]
internal enum MeshParts
{
    None = 0,
    Vertices = 1,
    Indices = 2,
    Bounds = 4,

    /// <summary>Only the vertices in <see cref="Mesh.ChangedVertices"/>.</summary>
    SomeVertices = 8,

    /// <summary>Only the positions of the vertices in <see cref="Mesh.MovedVertices"/>.</summary>
    SomePositions = 16,
}
