using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>A strip through points that turns its flat side to whoever looks.</summary>
internal sealed class Ribbon(string name)
{
    private Vector3[] corners = [];
    private Vector2[] uvs = [];
    private Color32[] colors = [];
    private int[] triangles = [];

    /// <summary>A point of the strip, its width there and its colour.</summary>
    public readonly record struct Knot(Vector3 Place, float Width, Color Color);

    public Mesh Mesh { get; } = new() { Name = name };

    /// <param name="eye">Where the camera is, in the space of the points.</param>
    /// <param name="forward">Which way it looks, for one that sees without perspective; null for others.</param>
    public void Build(ReadOnlySpan<Knot> knots, Vector3 eye, Vector3? forward)
    {
        if (knots.Length < 2) return;
        MakeRoom(knots.Length);
        for (int i = 0; i < knots.Length; i++)
        {
            var place = knots[i].Place;
            var along = knots[Math.Min(i + 1, knots.Length - 1)].Place - knots[Math.Max(i - 1, 0)].Place;
            var side = Mathx.NormalizeOrZero(Vector3.Cross(forward ?? (place - eye), along)) * (knots[i].Width / 2);
            float part = i / (knots.Length - 1f);
            (corners[i * 2], corners[(i * 2) + 1]) = (place - side, place + side);
            (uvs[i * 2], uvs[(i * 2) + 1]) = (new Vector2(part, 0), new Vector2(part, 1));
            colors[i * 2] = colors[(i * 2) + 1] = (Color32)knots[i].Color;
        }

        int count = knots.Length * 2;
        Mesh.Vertices = corners.AsSpan(0, count);
        Mesh.Uvs = uvs.AsSpan(0, count);
        Mesh.Colors = colors.AsSpan(0, count);
        if (Mesh.Indices.Length != (knots.Length - 1) * 6) Mesh.SetTriangles(triangles.AsSpan(0, (knots.Length - 1) * 6));
    }

    private void MakeRoom(int knots)
    {
        if (corners.Length >= knots * 2) return;
        int count = Math.Max(knots * 2, corners.Length * 2);
        (corners, uvs, colors, triangles) = (new Vector3[count], new Vector2[count], new Color32[count], new int[count * 3]);
        for (int i = 0; i < (count / 2) - 1; i++)
        {
            int at = i * 2;
            ReadOnlySpan<int> piece = [at, at + 1, at + 2, at + 2, at + 1, at + 3];
            piece.CopyTo(triangles.AsSpan(i * 6));
        }
    }
}
