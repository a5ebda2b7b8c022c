using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draws the shadows of the sun into one map: a square for each part of the view, side by side, the finest first.</summary>
public sealed class SunShadows
{
    private static readonly PropertyId biasId = "_ShadowBias";

    private readonly KeptShadows[] squares = [new(), new(), new()];

    /// <summary>What the squares show that are drawn so far.</summary>
    private readonly ShadowSplit[] finer = new ShadowSplit[ShadowValues.Squares];
    private int drawn;

    /// <summary>Where in the map things lie.</summary>
    public ShadowValues Values { get; } = new();

    /// <summary>Null until something was drawn.</summary>
    public RenderTexture? Map { get; private set; }

    /// <summary>How far surfaces are moved away from the light, and along their normals, in pixels of the map.</summary>
    public Vector2 Bias { get; set; }

    /// <summary>Begins a new picture.</summary>
    /// <param name="edge">The pixels along the edge of a square.</param>
    public void Begin(int edge, TextureFormat format = TextureFormat.ShadowMap, int depthBits = 16)
    {
        if (!Map || Map!.Height != edge) Map = Make(new RenderTextureDescription(edge * ShadowValues.Squares, edge, format, depthBits));
        Values.Clear();
        drawn = 0;
    }

    /// <summary>Leaves the first square to somebody who shows a piece of the world there: the others leave it out.</summary>
    public void Lend(in ShadowSplit piece)
    {
        finer[drawn++] = piece;
        squares[0].Spoil();
    }

    /// <summary>Draws one part of the view. False when it has no shadows.</summary>
    /// <param name="ratios">Where the parts end, as shares of the shadow distance; the last one reaches all the way.</param>
    /// <remarks>Its square stays set: who draws more into it says so by <see cref="Spoil"/>.</remarks>
    public bool Draw(RenderContext context, CullingResults seen, int part, int parts, Vector3 ratios, out ShadowSplit split)
    {
        int square = ShadowValues.SquareOf(part, parts), edge = Map!.Height;
        float near = seen.VisibleLights[seen.Sun].Light.ShadowNearPlane + Quality.Current.ShadowNearOffset;
        if (!squares[square].Place(seen, seen.Sun, part, parts, ratios, edge, near, out var view, out var projection, out split)) return false;
        var bias = Bias * (2 * split.CullingSphere.W / edge);
        ShaderGlobals.SetVector(biasId, new Vector4(bias, 0, 0));
        context.SetViewProjection(view, projection);
        squares[square].Draw(context, seen, seen.Sun, Map, square, finer.AsSpan(0, drawn));
        finer[drawn++] = split;
        Values.Set(square, split.ViewProjection);
        return true;
    }

    /// <summary>Somebody else has drawn into the square of a part.</summary>
    public void Spoil(int part, int parts) => squares[ShadowValues.SquareOf(part, parts)].Spoil();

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
