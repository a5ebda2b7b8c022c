namespace Engine.UI;

/// <summary>A corner of something drawn in the interface, in the space of its own rectangle.</summary>
[Exposed]
public struct UIVertex(Vector3 position, Vector2 uv, Color32 color)
{
    [Exposed] public Vector3 Position = position;
    [Exposed] public Vector2 Uv = uv;
    [Exposed] public Color32 Color = color;

    /// <summary>For boxes, whose texture coordinate is the way from their centre: half their size, corner radius and line.</summary>
    internal Vector4 Shape;
}
