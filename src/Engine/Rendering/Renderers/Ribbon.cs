namespace Engine.Rendering;

/// <summary>Builds a ribbon of quads through points that faces the camera.</summary>
internal static class Ribbon
{
    /// <summary>A point of the ribbon with its width and colour.</summary>
    public readonly record struct Knot(Vector3 Place, float Width, Color Color);

    /// <summary>Writes the quads of a ribbon that runs through the given points and faces the camera.</summary>
    /// <param name="eye">The camera position in the space of the points.</param>
    /// <param name="forward">The view direction of an orthographic camera in the same space; null for perspective.</param>
    public static void Build(DynamicQuads shape, ReadOnlySpan<Knot> knots, Vector3 eye, Vector3? forward)
    {
        var vertices = shape.TakeRibbon(knots.Length);
        for (int i = 0; i < knots.Length; i++)
        {
            var place = knots[i].Place;
            var along = knots[Math.Min(i + 1, knots.Length - 1)].Place - knots[Math.Max(i - 1, 0)].Place;
            var side = Mathx.NormalizeOrZero(Vector3.Cross(forward ?? (place - eye), along)) * (knots[i].Width / 2);
            float part = i / (knots.Length - 1f);
            var color = (Color32)knots[i].Color;
            vertices[i * 2] = new DynamicVertex(place - side, color, new Vector2(part, 0));
            vertices[(i * 2) + 1] = new DynamicVertex(place + side, color, new Vector2(part, 1));
        }
    }
}
