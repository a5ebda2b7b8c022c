using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Sets the shader globals with which shaders look up the shadow map.</summary>
/// <remarks>
/// The map consists of square tiles side by side, one for each cascade. All cascades use the light's direction, so their matrices differ only
/// by scale and offset. An additional tile with its own projection may precede them. Shaders use the first tile that contains a position.
/// </remarks>
public sealed class ShadowGlobals
{
    /// <summary>Maximum number of cascades.</summary>
    public const int MaxCascades = 3;

    /// <summary>The fraction of the shadow distance, at its end, over which shadows fade out.</summary>
    private const float Fade = 0.15f;

    private static readonly PropertyId parametersId = "_ShadowParams";
    private static readonly PropertyId rowsId = "_ShadowRows";
    private static readonly PropertyId ownRowsId = "_ShadowOwnRows";
    private static readonly PropertyId secondId = "_ShadowSecond";
    private static readonly PropertyId thirdId = "_ShadowThird";
    private static readonly PropertyId depthsId = "_ShadowDepths";
    private static readonly PropertyId firstId = "_ShadowFirst";
    private static readonly PropertyId edgeId = "_ShadowEdge";

    /// <summary>The matrix row for unused tiles: it puts every position outside the tile.</summary>
    private static readonly Vector4 outside = new(0, 0, 0, 2);

    /// <summary>The matrix from world space to the clip space of each cascade, with a depth from 0 to 1; null for unused cascades.</summary>
    private readonly Matrix4x4?[] cascades = new Matrix4x4?[MaxCascades];
    private readonly int[] tiles = new int[MaxCascades];
    private readonly Vector4[] rows = new Vector4[3];
    private readonly Vector4[] ownRows = new Vector4[3];

    /// <summary>The transformations from the finest cascade to the others: scale across and along the light, then the offset.</summary>
    private readonly (Vector2 Scale, Vector3 Added)[] steps = new (Vector2, Vector3)[MaxCascades - 1];

    /// <summary>Clears the matrices of all cascades and of the additional tile.</summary>
    public void Clear()
    {
        Array.Fill(ownRows, outside);
        Array.Clear(cascades);
    }

    /// <summary>Sets the matrix of a cascade. Shaders use it after <see cref="Publish"/> or <see cref="PublishCascades"/>.</summary>
    /// <param name="index">The index of the cascade; 0 is the finest.</param>
    /// <param name="tile">The index of its tile in the map. Coarser cascades must use the next tiles in order.</param>
    public void Set(int index, int tile, in Matrix4x4 viewProjection) => (cascades[index], tiles[index]) = (ToDepth(viewProjection), tile);

    /// <summary>Sets the matrix of the additional tile, which precedes those of the cascades in the map and has its own projection.</summary>
    public void SetOwn(in Matrix4x4 viewProjection) => WriteRows(ToDepth(viewProjection), ownRows);

    /// <summary>Sets the shader globals for the cascades and the appearance of shadows, but not the texture of the map.</summary>
    /// <param name="strength">The darkness of the shadows, from 0 (invisible) to 1.</param>
    /// <param name="softness">The number of samples for soft edges: 1, 2 or 4.</param>
    public void Publish(float strength, float distance, RenderTexture map, int softness)
    {
        ShaderGlobals.SetVector(parametersId, new Vector4(strength, 1 / (distance * Fade), distance, 0));
        float pixel = 1f / map.Height, place = (float)map.Height / map.Width;
        ShaderGlobals.SetVector(edgeId, softness switch
        {
            >= 4 => new Vector4(-pixel, -0.35f * pixel, 0.25f, place),
            >= 2 => new Vector4(-0.5f * pixel, -0.5f * pixel, 0.5f, place),
            _ => new Vector4(0, 0, 1, place),
        });
        PublishCascades();
    }

    /// <summary>Sets only the shader globals for the matrices, after that of a cascade or of the additional tile was set.</summary>
    public void PublishCascades()
    {
        int first = Array.FindIndex(cascades, static cascade => cascade is not null);
        Array.Fill(rows, outside);
        Array.Fill(steps, (Vector2.Zero, new Vector3(2)));
        if (first >= 0) WriteRows(cascades[first]!.Value, rows);
        for (int i = first + 1; first >= 0 && i < MaxCascades; i++)
            if (cascades[i] is { } cascade) steps[i - first - 1] = StepBetween(cascades[first]!.Value, cascade);
        ShaderGlobals.SetVectors(rowsId, rows);
        ShaderGlobals.SetVectors(ownRowsId, ownRows);
        ShaderGlobals.SetVector(secondId, new Vector4(steps[0].Scale, steps[0].Added.X, steps[0].Added.Y));
        ShaderGlobals.SetVector(thirdId, new Vector4(steps[1].Scale, steps[1].Added.X, steps[1].Added.Y));
        ShaderGlobals.SetVector(depthsId, new Vector4(steps[0].Added.Z, steps[1].Added.Z, 0, 0));
        ShaderGlobals.SetFloat(firstId, first < 0 ? 0 : tiles[first]);
    }

    private static void WriteRows(in Matrix4x4 matrix, Span<Vector4> to)
    {
        to[0] = new Vector4(matrix.M11, matrix.M21, matrix.M31, matrix.M41);
        to[1] = new Vector4(matrix.M12, matrix.M22, matrix.M32, matrix.M42);
        to[2] = new Vector4(matrix.M13, matrix.M23, matrix.M33, matrix.M43);
    }

    private static (Vector2 Scale, Vector3 Added) StepBetween(in Matrix4x4 from, in Matrix4x4 to)
    {
        float across = WidthOf(to) / WidthOf(from), along = DepthOf(to) / DepthOf(from);
        return (new Vector2(across, along), new Vector3(to.M41 - (from.M41 * across), to.M42 - (from.M42 * across), to.M43 - (from.M43 * along)));
    }

    private static float WidthOf(in Matrix4x4 matrix) => new Vector3(matrix.M11, matrix.M21, matrix.M31).Length();

    private static float DepthOf(in Matrix4x4 matrix) => new Vector3(matrix.M13, matrix.M23, matrix.M33).Length();

    /// <summary>Converts the depth range of a matrix from [-1, 1] to [0, 1].</summary>
    private static Matrix4x4 ToDepth(in Matrix4x4 viewProjection) =>
        viewProjection * Matrix4x4.CreateScale(1, 1, 0.5f) * Matrix4x4.CreateTranslation(0, 0, 0.5f);
}
