/*
 * Turns a rectangle and a texture area into quads or a triangle fan, appended to the mesh that the
 * caller passes in. Image.BuildMesh picks one of the three entry methods by image type. Nothing is
 * kept between calls. Sliced and tiled images are cut into a grid of quads, while a filled one
 * becomes one cut quad or, for a radial fill, a fan built by AddPie.
 */
using Engine.Graphics;

namespace Engine.UI;

/// <summary>Builds the meshes of sliced, tiled and filled images.</summary>
internal static class ImageMesh
{
    /// <summary>Maximum number of tiles. Beyond it, as for a tiny sprite in a huge rectangle, the sprite is stretched.</summary>
    private const int MaxTiles = 4096;

    public static void AddSliced(UIMesh mesh, Rect place, Sprite sprite, Color32 color)
    {
        var border = sprite.Border;
        // A rectangle smaller than its borders shrinks them.
        border.X *= Shrink(place.Width, border.X + border.Z);
        // Adds up the sprite's own borders, because border.X is already shrunk here. With a width
        // of 30 and borders of 20 and 40, both are halved, to 10 and 20, and fill the width
        // exactly.
        border.Z *= Shrink(place.Width, sprite.Border.X + sprite.Border.Z);
        border.Y *= Shrink(place.Height, border.Y + border.W);
        border.W *= Shrink(place.Height, sprite.Border.Y + sprite.Border.W);

        var uv = sprite.UvArea;
        var pixel = uv.Size / sprite.Area.Size;
        Span<float> x = [place.X, place.X + border.X, place.XMax - border.Z, place.XMax];
        Span<float> y = [place.Y, place.Y + border.Y, place.YMax - border.W, place.YMax];
        // Texture coordinates use the unshrunk borders, so a shrunk border still shows its whole
        // picture, only smaller.
        Span<float> u = [uv.X, uv.X + (sprite.Border.X * pixel.X), uv.XMax - (sprite.Border.Z * pixel.X), uv.XMax];
        Span<float> v = [uv.Y, uv.Y + (sprite.Border.Y * pixel.Y), uv.YMax - (sprite.Border.W * pixel.Y), uv.YMax];
        for (int row = 0; row < 3; row++)
        {
            for (int column = 0; column < 3; column++)
            {
                var part = new Rect(x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]);
                // A border of 0, or a middle used up by shrunk borders, leaves an empty column or
                // row.
                if (part.Width <= 0 || part.Height <= 0) continue;
                mesh.AddQuad(part, new Rect(u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]), color);
            }
        }
    }

    public static void AddTiled(UIMesh mesh, Rect place, Sprite sprite, Color32 color)
    {
        var tile = sprite.Area.Size;
        var uv = sprite.UvArea;
        int columns = (int)MathF.Ceiling(place.Width / tile.X), rows = (int)MathF.Ceiling(place.Height / tile.Y);
        // The product is taken as long, since two large int counts could overflow and slip under
        // the limit.
        if ((long)columns * rows > MaxTiles)
        {
            mesh.AddQuad(place, uv, color);
            return;
        }

        for (int row = 0; row < rows; row++)
        {
            for (int column = 0; column < columns; column++)
            {
                var corner = place.Min + (tile * new Vector2(column, row));
                // The last column and row are cut off at the rectangle's edge, and their texture
                // area by the same share. A width of 250 with tiles of 100 gives three columns,
                // the last 50 wide with half the texture.
                var size = Vector2.Min(tile, place.Max - corner);
                mesh.AddQuad(new Rect(corner.X, corner.Y, size.X, size.Y), uv with { Width = uv.Width * size.X / tile.X, Height = uv.Height * size.Y / tile.Y }, color);
            }
        }
    }

    public static void AddFilled(UIMesh mesh, Rect place, Rect uv, Color32 color, FillMethod method, float amount, int origin, bool clockwise)
    {
        if (amount <= 0) return;
        // Rectangle and texture area are cut by the same fraction, so a partial fill uncovers the
        // image instead of squeezing it.
        if (amount >= 1) mesh.AddQuad(place, uv, color);
        else if (method == FillMethod.Radial360) AddPie(mesh, place, uv, color, amount, origin, clockwise);
        else mesh.AddQuad(Cut(place, method, amount, origin), Cut(uv, method, amount, origin), color);
    }

    private static Rect Cut(Rect rect, FillMethod method, float amount, int origin) => method == FillMethod.Horizontal
        ? new Rect(origin == 0 ? rect.X : rect.XMax - (rect.Width * amount), rect.Y, rect.Width * amount, rect.Height)
        : new Rect(rect.X, origin == 0 ? rect.Y : rect.YMax - (rect.Height * amount), rect.Width, rect.Height * amount);

    /// <summary>Adds a radial fill: a triangle fan from the centre along the edge of the rectangle, up to the final angle.</summary>
    private static void AddPie(UIMesh mesh, Rect place, Rect uv, Color32 color, float amount, int origin, bool clockwise)
    {
        int center = mesh.AddVertex(At(place, uv, new Vector2(0.5f), color));
        // Origin 0 gives -90 degrees, the middle of the bottom edge; each further origin turns by
        // 90, to right, top and left.
        float start = (origin * 90) - 90, sweep = amount * 360;
        int last = mesh.AddVertex(At(place, uv, EdgePoint(start), color));
        // Starting from the middle of an edge, the corners lie at 45, 135, 225 and 315 degrees.
        // Each needs a vertex, or the fan would cut it off. An amount of 0.5 sweeps 180 degrees:
        // steps at 45, 135 and finally 180.
        for (float angle = 45; angle < sweep; angle += 90) Step(angle);
        Step(sweep);

        void Step(float angle)
        {
            int next = mesh.AddVertex(At(place, uv, EdgePoint(clockwise ? start - angle : start + angle), color));
            // Swapping the last two vertices gives both directions the same winding.
            if (clockwise) mesh.AddTriangle(center, last, next);
            else mesh.AddTriangle(center, next, last);
            last = next;
        }
    }

    /// <summary>Returns the point where a ray from the centre of a unit square leaves it; 0 degrees points right, 90 up.</summary>
    private static Vector2 EdgePoint(float degrees)
    {
        var (sin, cos) = MathF.SinCos(degrees * Mathx.DegreesToRadians);
        // Dividing by the larger component stretches the circle to the square: 45 degrees gives
        // (1, 1), 0 degrees (1, 0.5).
        return new Vector2(0.5f) + (new Vector2(cos, sin) * 0.5f / MathF.Max(MathF.Abs(sin), MathF.Abs(cos)));
    }

    private static UIVertex At(Rect place, Rect uv, Vector2 share, Color32 color) =>
        new(new Vector3(place.Min + (place.Size * share), 0), uv.Min + (uv.Size * share), color);

    private static float Shrink(float room, float needed) => needed > room ? room / needed : 1;
}
