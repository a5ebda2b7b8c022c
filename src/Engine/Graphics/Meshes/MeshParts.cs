namespace Engine.Graphics;

/// <summary>The parts of a mesh that can be out of date.</summary>
[Flags]
internal enum MeshParts
{
    None = 0,
    Vertices = 1,
    Indices = 2,
    Bounds = 4,

    /// <summary>Only the vertices of <see cref="Mesh.ChangedVertices"/>.</summary>
    SomeVertices = 8,

    /// <summary>Only the places of the vertices of <see cref="Mesh.MovedVertices"/>.</summary>
    SomePlaces = 16,
}
