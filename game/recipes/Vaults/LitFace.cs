namespace Recipes.Vaults;

/// <summary>
/// A flat face, and its area on the light map. The centres of the outermost pixels lie on the face's edges, so that texture filtering
/// doesn't reach neighbouring areas.
/// </summary>
/// <param name="Corner">The lower left corner, as seen from the front.</param>
/// <param name="Along">The lower edge, from left to right as seen from the front.</param>
/// <param name="Up">The left edge, from the bottom up.</param>
/// <param name="X">The first column of the area, in pixels.</param>
/// <param name="Y">The first row of the area, in pixels.</param>
internal readonly record struct LitFace(Vector3 Corner, Vector3 Along, Vector3 Up, int X, int Y)
{
    private const float PixelsPerMetre = 4;

    /// <summary>Minimum distance of light samples from the edges of the face, where other faces begin, in metres.</summary>
    private const float Inset = 0.05f;

    public int Columns { get; } = CountPixels(Along);

    public int Rows { get; } = CountPixels(Up);

    public Vector3 Facing => Vector3.Normalize(Vector3.Cross(Up, Along));

    /// <summary>Returns the light map coordinates of a point on the face, in pixels.</summary>
    public Vector2 Locate(Vector3 point)
    {
        var way = point - Corner;
        float right = Vector3.Dot(way, Along) / Along.LengthSquared(), up = Vector3.Dot(way, Up) / Up.LengthSquared();
        return new Vector2(X + 0.5f + (right * (Columns - 1)), Y + 0.5f + (up * (Rows - 1)));
    }

    public Vector3 PointOf(int column, int row) => Corner + (Along * Share(column, Columns, Along)) + (Up * Share(row, Rows, Up));

    private static int CountPixels(Vector3 edge) => Math.Max(2, (int)MathF.Ceiling(edge.Length() * PixelsPerMetre) + 1);

    private static float Share(int pixel, int count, Vector3 edge) =>
        Math.Clamp(pixel / (count - 1f), Inset / edge.Length(), 1 - (Inset / edge.Length()));
}
