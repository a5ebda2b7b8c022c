namespace Engine.Graphics;

/// <summary>Names that the layer itself gives values to.</summary>
internal static class BuiltInIds
{
    public static readonly PropertyId Color = "_Color";
    public static readonly PropertyId MainTexture = "_MainTex";

    private static readonly Dictionary<PropertyId, PropertyId> placements = [];

    /// <summary>The vector that holds a texture's scale and offset.</summary>
    public static PropertyId PlacementOf(PropertyId texture)
    {
        if (!placements.TryGetValue(texture, out var id)) placements[texture] = id = texture.Name + "_ST";
        return id;
    }
}
