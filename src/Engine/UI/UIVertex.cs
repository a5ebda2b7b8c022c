namespace Engine.UI;

/// <summary>A vertex of an interface element in local space.</summary>
[Exposed]
public struct UIVertex(Vector3 position, Vector2 uv, Color32 color)
{
    [Exposed] public Vector3 Position = position;
    [Exposed] public Vector2 Uv = uv;
    [Exposed] public Color32 Color = color;

    /// <summary>For boxes: half the width and height, the corner radius, and the line width (0 for a filled box, negative for the size of a
    /// shadow). <see cref="Uv"/> is then the offset from the centre of the box.</summary>
    internal Vector4 Shape;
}
