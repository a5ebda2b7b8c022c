using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Tells the shaders where in a shadow map a place of the world lies.</summary>
/// <remarks>
/// The map has room for three squares side by side, for ever larger parts of the view. Shaders look a place up in the first square
/// that holds it. Fewer parts lie in the last squares.
/// </remarks>
public sealed class ShadowValues
{
    public const int Squares = 3;

    /// <summary>The share of the shadow distance over which shadows fade at its end.</summary>
    private const float Fade = 0.15f;

    private static readonly PropertyId parametersId = "_ShadowParams";
    private static readonly PropertyId rowsId = "_ShadowRows";

    private readonly Vector4[] rows = new Vector4[3 * Squares];

    /// <summary>The square that belongs to a part of the view.</summary>
    public static int SquareOf(int part, int parts) => Squares - parts + part;

    /// <summary>No place lies in a square, until it is set.</summary>
    public void Clear() => Array.Fill(rows, new Vector4(0, 0, 0, 2));

    /// <summary>Takes up how the light sees what a square shows.</summary>
    public void Set(int square, in Matrix4x4 viewProjection)
    {
        var matrix = viewProjection * Matrix4x4.CreateScale(1, 1, 0.5f) * Matrix4x4.CreateTranslation(0, 0, 0.5f);
        rows[3 * square] = new Vector4(matrix.M11, matrix.M21, matrix.M31, matrix.M41);
        rows[(3 * square) + 1] = new Vector4(matrix.M12, matrix.M22, matrix.M32, matrix.M42);
        rows[(3 * square) + 2] = new Vector4(matrix.M13, matrix.M23, matrix.M33, matrix.M43);
    }

    /// <param name="strength">0 for shadows that take nothing away, 1 for full ones.</param>
    /// <param name="distance">Where shadows end.</param>
    /// <param name="resolution">The pixels along the edge of a square.</param>
    public void Publish(float strength, float distance, int resolution)
    {
        ShaderGlobals.SetVector(parametersId, new Vector4(strength, 1 / (distance * Fade), distance, 1f / resolution));
        PublishSquares();
    }

    /// <summary>Tells the shaders of a square that was set after the others.</summary>
    public void PublishSquares() => ShaderGlobals.SetVectors(rowsId, rows);
}
