using System.Collections.Concurrent;

namespace Engine.Graphics;

/// <summary>Shader property names that the engine itself uses.</summary>
internal static class BuiltInIds
{
    public static readonly PropertyId Color = "_Color";
    public static readonly PropertyId MainTexture = "_MainTex";

    private static readonly ConcurrentDictionary<PropertyId, PropertyId> placements = [];

    /// <summary>
    /// Returns the name of the vector with a texture's scale and offset: the texture's name plus "_ST". Thread-safe, since shaders are
    /// parsed on many threads.
    /// </summary>
    public static PropertyId PlacementOf(PropertyId texture) => placements.GetOrAdd(texture, static texture => texture.Name + "_ST");
}
