using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>A mesh in the pose of one renderer: places and directions of its own, everything else shared with the mesh at rest.</summary>
internal sealed class PosedMesh
{
}
