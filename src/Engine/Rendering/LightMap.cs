using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Baked light of a part of the scene.</summary>
[Exposed, Record]
public sealed class LightMap
{
    private static LightMap[] all = [];

    /// <summary>The light maps of the scene; renderers name theirs by number.</summary>
    public static LightMap[] All
    {
        get => all;
        set => all = value ?? [];
    }

    [Exposed] public Texture2D? Color;

    /// <summary>Where the baked light comes from, for normal maps.</summary>
    [Exposed] public Texture2D? Direction;

    [Exposed] public Texture2D? ShadowMask;
}
