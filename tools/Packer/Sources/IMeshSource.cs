using Engine.Graphics;

namespace Packer.Sources;

/// <summary>A kind of source file that contains meshes which other files can use.</summary>
internal interface IMeshSource
{
    /// <summary>Reads a mesh by name. Null when there is none, which is reported.</summary>
    Mesh? ReadMesh(Source source, string name);
}
