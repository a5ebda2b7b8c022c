using Engine.Graphics;

namespace Packer.Sources;

/// <summary>A kind of source file whose meshes others can build on.</summary>
internal interface IMeshSource
{
    /// <summary>Reads a mesh of the file. Null when there is none of that name, which is reported.</summary>
    Mesh? ReadMesh(Source source, string name);
}
