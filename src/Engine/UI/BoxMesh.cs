namespace Engine.UI;

/// <summary>Adds rounded rectangles to a mesh. The shader computes their edges per pixel.</summary>
internal static class BoxMesh
{
    /// <summary>The margin around a box for its anti-aliased edge, in units of the interface.</summary>
    private const float Fringe = 1;

    public static void AddFill(UIMesh mesh, Rect rect, float radius, Color32 upper, Color32 lower) =>
        Add(mesh, rect, Fringe, new Vector4(rect.Width / 2, rect.Height / 2, Limit(rect, radius), 0), upper, lower);

    /// <summary>Adds an outline. It always has eight vertices, so that resizing a box doesn't rebuild the mesh of the canvas.</summary>
    public static void AddLine(UIMesh mesh, Rect rect, float radius, float width, Color32 color)
    {
        radius = Limit(rect, radius);
        var shape = new Vector4(rect.Width / 2, rect.Height / 2, radius, width);
        // A rounded corner reaches in by less than a third of its radius.
        var hole = Vector2.Max((rect.Size / 2) - new Vector2(width + Fringe + (0.3f * MathF.Max(0, radius - width))), Vector2.Zero);
        int first = mesh.VertexCount;
        for (int corner = 0; corner < 4; corner++)
        {
            var side = new Vector2(corner is 0 or 3 ? -1 : 1, corner < 2 ? 1 : -1);
            mesh.AddVertex(Corner(rect.Center, side * ((rect.Size / 2) + new Vector2(Fringe)), shape, color));
            mesh.AddVertex(Corner(rect.Center, side * hole, shape, color));
        }

        for (int outer = 0; outer < 8; outer += 2)
        {
            int next = (outer + 2) % 8;
            mesh.AddTriangle(first + outer, first + next, first + next + 1);
            mesh.AddTriangle(first + outer, first + next + 1, first + outer + 1);
        }
    }

    public static void AddShadow(UIMesh mesh, Rect rect, float radius, float size, Vector2 offset, Color32 color)
    {
        rect = rect with { X = rect.X + offset.X, Y = rect.Y + offset.Y };
        Add(mesh, rect, size, new Vector4(rect.Width / 2, rect.Height / 2, Limit(rect, radius), -size), color, color);
    }

    private static void Add(UIMesh mesh, Rect rect, float margin, Vector4 shape, Color32 upper, Color32 lower)
    {
        var center = rect.Center;
        var half = (rect.Size / 2) + new Vector2(margin);
        mesh.AddQuad(
            Corner(center, new Vector2(-half.X, half.Y), shape, upper),
            Corner(center, half, shape, upper),
            Corner(center, new Vector2(half.X, -half.Y), shape, lower),
            Corner(center, -half, shape, lower));
    }

    private static UIVertex Corner(Vector2 center, Vector2 offset, Vector4 shape, Color32 color) =>
        new(new Vector3(center + offset, 0), offset, color) { Shape = shape };

    private static float Limit(Rect rect, float radius) => MathF.Min(radius, MathF.Min(rect.Width, rect.Height) / 2);
}
