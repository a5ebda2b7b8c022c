using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draws the shadows of the sun into one map: a square for each part of the view, side by side, the finest first, and the land last.</summary>
public sealed class SunShadows
{
    internal static readonly PropertyId BiasId = "_ShadowBias";

    private readonly KeptShadows[] squares = [.. Enumerable.Range(0, ShadowValues.Squares + 1).Select(static _ => new KeptShadows())];
    private readonly LandShadows land = new();

    /// <summary>What the squares show that are drawn so far.</summary>
    private readonly ShadowSplit[] finer = new ShadowSplit[ShadowValues.Squares + 1];
    private int drawn;

    /// <summary>1 when the first place in the map is lent.</summary>
    private int lent;

    /// <summary>Where in the map things lie.</summary>
    public ShadowValues Values { get; } = new();

    /// <summary>Null until something was drawn.</summary>
    public RenderTexture? Map { get; private set; }

    /// <summary>How far surfaces are moved away from the light, and along their normals, in pixels of the map.</summary>
    public Vector2 Bias { get; set; }

    /// <summary>Begins a new picture.</summary>
    /// <param name="edge">The pixels along the edge of a square.</param>
    /// <param name="count">How many squares there will be.</param>
    public void Begin(int edge, int count, TextureFormat format = TextureFormat.ShadowMap, int depthBits = 16)
    {
        if (!Map || Map!.Height != edge || Map.Width != edge * count) Map = Make(new RenderTextureDescription(edge * count, edge, format, depthBits));
        Values.Clear();
        drawn = lent = 0;
    }

    /// <summary>Leaves the first square to somebody who shows a piece of the world there: the others leave it out.</summary>
    public void Lend(in ShadowSplit piece)
    {
        finer[drawn++] = piece;
        lent = 1;
        squares[0].Spoil();
    }

    /// <summary>Draws one part of the view. False when it has no shadows.</summary>
    /// <param name="ratios">Where the parts end, as shares of the shadow distance; the last one reaches all the way.</param>
    /// <remarks>Its square stays set: who draws more into it says so by <see cref="Spoil"/>.</remarks>
    public bool Draw(RenderContext context, CullingResults seen, int part, int parts, Vector3 ratios, out ShadowSplit split)
    {
        int place = PlaceOf(part), edge = Map!.Height;
        float near = seen.VisibleLights[seen.Sun].Light.ShadowNearPlane + Quality.Current.ShadowNearOffset;
        if (!squares[place].Place(seen, seen.Sun, part, parts, ratios, edge, near, out var view, out var projection, out split)) return false;
        var bias = Bias * (2 * split.CullingSphere.W / edge);
        ShaderGlobals.SetVector(BiasId, new Vector4(bias, 0, 0));
        context.SetViewProjection(view, projection);
        squares[place].Draw(context, seen, seen.Sun, Map, place, finer.AsSpan(0, drawn));
        finer[drawn++] = split;
        Values.Set(part, place, split.ViewProjection);
        return true;
    }

    /// <summary>Draws the large things that rest, around the eye as far as shadows are seen at all.</summary>
    /// <param name="part">The number after those of the parts of the view.</param>
    public ShadowSplit DrawLand(RenderContext context, CullingResults seen, int part)
    {
        int place = PlaceOf(part);
        land.Draw(context, seen, Map!, place, Bias);
        Values.Set(part, place, land.Split.ViewProjection);
        return land.Split;
    }

    /// <summary>Which place in the map a part of the view has.</summary>
    public int PlaceOf(int part) => lent + part;

    /// <summary>Somebody else has drawn into the square of a part.</summary>
    public void Spoil(int part) => squares[PlaceOf(part)].Spoil();

    public void Free()
    {
        EngineObject.DestroyNow(Map);
        Map = null;
        foreach (var square in squares) square.Free();
    }

    /// <summary>Squares that nobody draws hold no shadows.</summary>
    private RenderTexture Make(RenderTextureDescription description)
    {
        EngineObject.DestroyNow(Map);
        var map = new RenderTexture(description) { Name = "Sun shadows" };
        Targets.Bind(map);
        Targets.Clear(depth: true, color: false, default);
        return map;
    }
}
