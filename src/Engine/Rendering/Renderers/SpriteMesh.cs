using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Builds the quads of a sprite: a single one, or a 9-slice with a stretched or tiled middle.</summary>
internal static class SpriteMesh
{
    /// <summary>Maximum number of tiles per axis. If more were needed, the middle is stretched: the size is probably a mistake.</summary>
    private const int MaxTiles = 256;

    private readonly record struct Piece(float From, float To, float UvFrom, float UvTo);

    public static void Build(Mesh mesh, Sprite sprite, SpriteRenderer look)
    {
        var own = sprite.Area.Size / sprite.PixelsPerUnit;
        var size = look.DrawMode == SpriteDrawMode.Simple ? own : look.Size;
        var uv = sprite.UvArea;
        var across = Cut(look.DrawMode, size.X, own.X, sprite.Border.X / sprite.PixelsPerUnit, sprite.Border.Z / sprite.PixelsPerUnit, uv.X, uv.XMax);
        var upwards = Cut(look.DrawMode, size.Y, own.Y, sprite.Border.Y / sprite.PixelsPerUnit, sprite.Border.W / sprite.PixelsPerUnit, uv.Y, uv.YMax);

        int count = across.Count * upwards.Count;
        var vertices = new Vector3[count * 4];
        var uvs = new Vector2[count * 4];
        var corners = new int[count * 6];
        var origin = size * sprite.Pivot;
        int at = 0;
        foreach (var column in across)
        {
            foreach (var row in upwards) AddPiece(column, row, at++);
        }

        mesh.Clear();
        mesh.Vertices = vertices;
        mesh.Uvs = uvs;
        var colors = new Color32[vertices.Length];
        Array.Fill(colors, (Color32)look.Color);
        mesh.Colors = colors;
        mesh.SetTriangles(corners);

        void AddPiece(Piece column, Piece row, int index)
        {
            for (int corner = 0; corner < 4; corner++)
            {
                bool right = corner is 2 or 3, top = corner is 1 or 2;
                float x = (right ? column.To : column.From) - origin.X, y = (top ? row.To : row.From) - origin.Y;
                vertices[(index * 4) + corner] = new Vector3(look.FlipX ? -x : x, look.FlipY ? -y : y, 0);
                uvs[(index * 4) + corner] = new Vector2(right ? column.UvTo : column.UvFrom, top ? row.UvTo : row.UvFrom);
            }

            // Mirrored along one axis, the vertices run the other way round.
            ReadOnlySpan<int> order = look.FlipX == look.FlipY ? [0, 1, 2, 0, 2, 3] : [0, 2, 1, 0, 3, 2];
            for (int i = 0; i < 6; i++) corners[(index * 6) + i] = (index * 4) + order[i];
        }
    }

    /// <summary>Splits the sprite along one axis into its borders and its middle. A tiled middle becomes one piece per tile.</summary>
    /// <param name="size">The length to fill.</param>
    /// <param name="own">The sprite's own length, including both borders.</param>
    private static List<Piece> Cut(SpriteDrawMode mode, float size, float own, float low, float high, float uvFrom, float uvTo)
    {
        if (mode == SpriteDrawMode.Simple || own <= 0) return [new Piece(0, size, uvFrom, uvTo)];

        // If the size is too small for both borders, they shrink proportionally.
        float shrink = low + high > size && low + high > 0 ? size / (low + high) : 1;
        float uvLow = uvFrom + ((uvTo - uvFrom) * low / own), uvHigh = uvTo - ((uvTo - uvFrom) * high / own);
        float from = low * shrink, to = size - (high * shrink);
        var pieces = new List<Piece>();
        if (low > 0) pieces.Add(new Piece(0, from, uvFrom, uvLow));
        float tile = own - low - high;
        if (mode == SpriteDrawMode.Tiled && tile > 0 && (to - from) / tile < MaxTiles)
        {
            for (float start = from; start < to - 1e-5f; start += tile)
            {
                float end = MathF.Min(start + tile, to);
                pieces.Add(new Piece(start, end, uvLow, uvLow + ((uvHigh - uvLow) * (end - start) / tile)));
            }
        }
        else if (to > from)
        {
            pieces.Add(new Piece(from, to, uvLow, uvHigh));
        }

        if (high > 0) pieces.Add(new Piece(to, size, uvHigh, uvTo));
        return pieces;
    }
}
