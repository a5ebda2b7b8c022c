using System.Collections.Concurrent;

namespace Engine.Graphics;

/// <summary>Names that the layer itself gives values to.</summary>
internal static class BuiltInIds
{
    public static readonly PropertyId Color = "_Color";
    public static readonly PropertyId MainTexture = "_MainTex";

    private static readonly ConcurrentDictionary<PropertyId, PropertyId> placements = [];

    /// <summary>The vector that holds a texture's scale and offset. Shaders are read on many threads.</summary>
    public static PropertyId PlacementOf(PropertyId texture) => placements.GetOrAdd(texture, static texture => texture.Name + "_ST");
}
