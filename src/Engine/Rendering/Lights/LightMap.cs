using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>The textures with baked light for a part of the scene.</summary>
[Exposed, Record]
public sealed class LightMap
{
    private static LightMap[] all = [];

    /// <summary>The light maps of the scene. Renderers refer to them by index.</summary>
    public static LightMap[] All
    {
        get => all;
        set => all = value ?? [];
    }

    private static readonly PropertyId color = "_LightMap";
    private static readonly PropertyId direction = "_LightMapDirection";
    private static readonly PropertyId shadowMask = "_ShadowMask";

    [Exposed] public Texture2D? Color;

    /// <summary>The main direction of the baked light, for normal maps. Passed to shaders; the built-in ones ignore it.</summary>
    [Exposed] public Texture2D? Direction;

    [Exposed] public Texture2D? ShadowMask;

    /// <summary>Sets the textures of a light map for the next draw calls; none if there is no light map with that index.</summary>
    internal static void Use(int index)
    {
        var map = index < all.Length ? all[index] : null;
        ShaderGlobals.SetTexture(color, map?.Color);
        ShaderGlobals.SetTexture(direction, map?.Direction);
        ShaderGlobals.SetTexture(shadowMask, map?.ShadowMask);
    }
}
