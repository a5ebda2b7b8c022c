using System.Collections.Concurrent;

namespace Engine.Graphics;

/// <summary>Common shader property names.</summary>
internal static class BuiltInIds
{
    public static readonly PropertyId Color = "_Color";
    public static readonly PropertyId MainTexture = "_MainTex";

    private static readonly ConcurrentDictionary<PropertyId, PropertyId> placements = [];

    /// <summary>Returns the name of the property with a texture's scale and offset, like "_MainTex_ST" for "_MainTex". Thread-safe.</summary>
    public static PropertyId PlacementOf(PropertyId texture) => placements.GetOrAdd(texture, static texture => texture.Name + "_ST");
}
