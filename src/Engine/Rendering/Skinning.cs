using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Bends meshes by their bones.</summary>
internal static class Skinning
{
    public static void Bake(SkinnedMeshRenderer renderer, Mesh into)
    {
    }
}
