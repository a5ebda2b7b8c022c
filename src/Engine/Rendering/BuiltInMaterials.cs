using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Materials that the layer brings along.</summary>
public static class BuiltInMaterials
{
    /// <summary>A plain lit surface, for whatever has none of its own.</summary>
    public static Material Lit => field ? field! : field = new Material(Shader.Find("Engine/Lit")) { Name = "Lit" };

    /// <summary>Shows a texture as it is, see-through where that is.</summary>
    public static Material Sprite => field ? field! : field = new Material(Shader.Find("Engine/Sprite")) { Name = "Sprite" };

    internal static Material Finish => field ? field! : field = new Material(Shader.Find("Engine/Finish")) { Name = "Finish" };

    internal static Material Sky => field ? field! : field = new Material(Shader.Find("Engine/Sky")) { Name = "Sky" };
}
