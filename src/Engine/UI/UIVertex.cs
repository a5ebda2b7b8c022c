namespace Engine.UI;

/// <summary>A vertex of an interface element in local space.</summary>
[Exposed]
public struct UIVertex(Vector3 position, Vector2 uv, Color32 color)
{
    [Exposed] public Vector3 Position = position;
    [Exposed] public Vector2 Uv = uv;
    [Exposed] public Color32 Color = color;

    /// <summary>The shape of a box: half its width, half its height, the corner radius and the line width. A line width of 0 means a filled box,
    /// a negative one the size of a shadow. For boxes, <see cref="Uv"/> is the offset from the centre.</summary>
    internal Vector4 Shape;
}
