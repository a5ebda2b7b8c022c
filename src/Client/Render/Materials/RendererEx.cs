using Engine.Graphics;
using Engine.Rendering;

namespace KX.Utility;

/// <summary>Extension methods that change the shared materials of a renderer.</summary>
public static class RendererEx
{
    public static void AddMaterial(this Renderer renderer, Material? material) => renderer.SharedMaterials = [.. renderer.SharedMaterials, material];

    public static void RemoveMaterialAt(this Renderer renderer, int index)
    {
        var materials = renderer.SharedMaterials;
        renderer.SharedMaterials = [.. materials.AsSpan(0, index), .. materials.AsSpan(index + 1)];
    }

    /// <summary>Removes the materials with a name, also the renderer's own copies of them, which have " (Instance)" after the name.</summary>
    public static void RemoveMaterialByName(this Renderer renderer, string name)
    {
        var materials = renderer.SharedMaterials;
        var left = Array.FindAll(materials, material => !material || !IsCalled(material, name));
        if (left.Length < materials.Length) renderer.SharedMaterials = left;
    }

    public static void ReplaceMaterial(this Renderer renderer, int index, Material? material)
    {
        var materials = renderer.SharedMaterials;
        if (index < materials.Length) materials[index] = material;
        renderer.SharedMaterials = materials;
    }

    internal static bool IsCalled(this Material material, string name) => material.Name == name || material.Name == name + " (Instance)";
}
