using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Tells the shaders where in a shadow map a place of the world lies.</summary>
/// <remarks>
/// The map holds squares side by side, for ever larger parts of the view. They all look along the light, and so differ only in what
/// is added and by what that is multiplied. One more square may look as it likes: it comes first. Shaders take the first that holds a place.
/// </remarks>
public sealed class ShadowValues
{
    /// <summary>The most squares that look along the light.</summary>
    public const int Squares = 4;

    /// <summary>The share of the shadow distance over which shadows fade at its end.</summary>
    private const float Fade = 0.15f;

    private static readonly PropertyId parametersId = "_ShadowParams";
    private static readonly PropertyId rowsId = "_ShadowRows";
    private static readonly PropertyId ownRowsId = "_ShadowOwnRows";
    private static readonly PropertyId squaresId = "_ShadowSquares";
    private static readonly PropertyId edgeId = "_ShadowEdge";

    private readonly Vector4[] rows = new Vector4[3];
    private readonly Vector4[] ownRows = new Vector4[3];
    private readonly Vector4[] squares = new Vector4[2 * Squares];

    /// <summary>No place lies in a square, until it is set.</summary>
    public void Clear()
    {
        Array.Fill(ownRows, new Vector4(0, 0, 0, 2));
        for (int i = 0; i < Squares; i++) (squares[2 * i], squares[(2 * i) + 1]) = (Vector4.Zero, new Vector4(2));
    }

    /// <summary>Takes up how the light sees what a square shows.</summary>
    /// <param name="number">The finest has the number 0.</param>
    /// <param name="place">Where in the map it lies.</param>
    public void Set(int number, int place, in Matrix4x4 viewProjection)
    {
        var matrix = ToDepth(viewProjection);
        Vector3 x = new(matrix.M11, matrix.M21, matrix.M31), y = new(matrix.M12, matrix.M22, matrix.M32), z = new(matrix.M13, matrix.M23, matrix.M33);
        var size = new Vector3(x.Length(), y.Length(), z.Length());
        (rows[0], rows[1], rows[2]) = (new Vector4(x / size.X, 0), new Vector4(y / size.Y, 0), new Vector4(z / size.Z, 0));
        squares[2 * number] = new Vector4(size, place);
        squares[(2 * number) + 1] = new Vector4(matrix.M41, matrix.M42, matrix.M43, 0);
    }

    /// <summary>The same for the square that looks as it likes. It has the first place in the map.</summary>
    public void SetOwn(in Matrix4x4 viewProjection)
    {
        var matrix = ToDepth(viewProjection);
        ownRows[0] = new Vector4(matrix.M11, matrix.M21, matrix.M31, matrix.M41);
        ownRows[1] = new Vector4(matrix.M12, matrix.M22, matrix.M32, matrix.M42);
        ownRows[2] = new Vector4(matrix.M13, matrix.M23, matrix.M33, matrix.M43);
    }

    /// <param name="strength">0 for shadows that take nothing away, 1 for full ones.</param>
    /// <param name="distance">Where shadows end.</param>
    /// <param name="map">Its squares lie side by side.</param>
    /// <param name="softness">How many samples make the edge: 1, 2 or 4.</param>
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
        PublishSquares();
    }

    /// <summary>Tells the shaders of a square that was set after the others.</summary>
    public void PublishSquares()
    {
        ShaderGlobals.SetVectors(rowsId, rows);
        ShaderGlobals.SetVectors(ownRowsId, ownRows);
        ShaderGlobals.SetVectors(squaresId, squares);
    }

    /// <summary>Depth goes from 0 to 1 in the map.</summary>
    private static Matrix4x4 ToDepth(in Matrix4x4 viewProjection) =>
        viewProjection * Matrix4x4.CreateScale(1, 1, 0.5f) * Matrix4x4.CreateTranslation(0, 0, 0.5f);
}
