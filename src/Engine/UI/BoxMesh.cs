namespace Engine.UI;

/// <summary>Adds boxes with round corners to a mesh. Their edges are worked out by the shader, pixel by pixel.</summary>
internal static class BoxMesh
{
    /// <summary>Room around a box for the pixels that its edge only partly covers.</summary>
    private const float Fringe = 1;

    public static void AddFill(UIMesh mesh, Rect rect, float radius, Color32 upper, Color32 lower) =>
        Add(mesh, rect, Fringe, new Vector4(rect.Width / 2, rect.Height / 2, Limit(rect, radius), 0), upper, lower);

    public static void AddLine(UIMesh mesh, Rect rect, float radius, float width, Color32 color) =>
        Add(mesh, rect, Fringe, new Vector4(rect.Width / 2, rect.Height / 2, Limit(rect, radius), width), color, color);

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

    private static UIVertex Corner(Vector2 center, Vector2 way, Vector4 shape, Color32 color) =>
        new(new Vector3(center + way, 0), way, color) { Shape = shape };

    private static float Limit(Rect rect, float radius) => MathF.Min(radius, MathF.Min(rect.Width, rect.Height) / 2);
}
