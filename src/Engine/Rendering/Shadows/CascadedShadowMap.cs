using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>The cascaded shadow map of the sun: one tile per cascade, side by side, from fine to coarse.</summary>
public sealed class CascadedShadowMap
{
    internal static readonly PropertyId BiasId = "_ShadowBias";

    private readonly CachedShadowMap[] tiles = [.. Enumerable.Range(0, ShadowGlobals.MaxCascades + 1).Select(static _ => new CachedShadowMap())];
    private readonly DistantShadows distantShadows = new();

    /// <summary>The areas of the tiles drawn or reserved since <see cref="Begin"/>. Later cascades leave out the objects inside them.</summary>
    private readonly ShadowSplit[] finer = new ShadowSplit[ShadowGlobals.MaxCascades + 1];
    private int drawn;

    /// <summary>1 if <see cref="ReserveFirstTile"/> was called since <see cref="Begin"/>, otherwise 0.</summary>
    private int reservedCount;

    /// <summary>The shader globals with which shaders look up the shadow map.</summary>
    public ShadowGlobals Values { get; } = new();

    /// <summary>The shadow map; null until the first <see cref="Begin"/>.</summary>
    public RenderTexture? Map { get; private set; }

    /// <summary>
    /// The depth bias (x) and the normal bias (y) in pixels of the map: how far shadow casters are moved towards the light and along their
    /// normals. Negative values prevent shadow acne.
    /// </summary>
    public Vector2 Bias { get; set; }

    /// <summary>Begins the shadow map of a camera: removes the previous cascades, and creates the map if there is none with these settings.</summary>
    /// <param name="edge">The size of a tile in pixels.</param>
    /// <param name="count">The number of tiles.</param>
    public void Begin(int edge, int count, TextureFormat format = TextureFormat.ShadowMap, int depthBits = 16)
    {
        var description = new RenderTextureDescription(edge * count, edge, format, depthBits);
        if (!Map || Map!.Description != description) Map = Make(description);
        Values.Clear();
        drawn = reservedCount = 0;
    }

    /// <summary>Reserves the first tile for other code, which draws a part of the world there. The cascades leave out objects inside that part.</summary>
    public void ReserveFirstTile(in ShadowSplit piece)
    {
        finer[drawn++] = piece;
        reservedCount = 1;
        tiles[0].Invalidate();
    }

    /// <summary>Draws one cascade. Returns false if the sun casts no shadows. The view must have a sun.</summary>
    /// <param name="ratios">Where the cascades end, as fractions of the shadow distance. The last one always ends at 1.</param>
    /// <remarks>The cascade's tile stays bound. Code that draws more into it has to call <see cref="Invalidate"/>.</remarks>
    public bool Draw(RenderContext context, CullingResults seen, int part, int parts, Vector3 ratios, out ShadowSplit split)
    {
        int tile = TileOf(part), edge = Map!.Height;
        float near = seen.VisibleLights[seen.Sun].Light.ShadowNearPlane + Quality.Current.ShadowNearOffset;
        if (!tiles[tile].Place(seen, seen.Sun, part, parts, ratios, edge, near, out var view, out var projection, out split)) return false;
        var bias = Bias * (2 * split.CullingSphere.W / edge);
        ShaderGlobals.SetVector(BiasId, new Vector4(bias, 0, 0));
        context.SetViewProjection(view, projection);
        tiles[tile].Draw(context, seen, seen.Sun, Map, tile, finer.AsSpan(0, drawn));
        finer[drawn++] = split;
        Values.Set(part, tile, split.ViewProjection);
        return true;
    }

    /// <summary>Updates the last cascade, which contains the distant shadows of large static objects. Redraws it only after changes.</summary>
    /// <param name="part">The index of the cascade.</param>
    public ShadowSplit DrawDistant(RenderContext context, CullingResults seen, int part)
    {
        int tile = TileOf(part);
        distantShadows.Draw(context, seen, Map!, tile, Bias);
        Values.Set(part, tile, distantShadows.Split.ViewProjection);
        return distantShadows.Split;
    }

    /// <summary>Returns the index of a cascade's tile in the shadow map.</summary>
    public int TileOf(int part) => reservedCount + part;

    /// <summary>Makes the next <see cref="Draw"/> restore the whole tile of a cascade, after other code has drawn into it.</summary>
    public void Invalidate(int part) => tiles[TileOf(part)].Invalidate();

    public void Free()
    {
        EngineObject.DestroyNow(Map);
        Map = null;
        foreach (var tile in tiles) tile.Free();
    }

    /// <summary>Returns a new map without shadows, and destroys the old one.</summary>
    private RenderTexture Make(RenderTextureDescription description)
    {
        EngineObject.DestroyNow(Map);
        var map = new RenderTexture(description) { Name = "Sun shadows" };
        Targets.Bind(map);
        Targets.Clear(depth: true, color: false, default);
        return map;
    }
}
