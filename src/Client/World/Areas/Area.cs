using Engine.Physics;

namespace KX.Manager;

/// <summary>A circle or polygon on the map. Scripts are notified when a transform enters or leaves it, and read its content.</summary>
[Exposed]
public sealed class Area(int layerId, int areaId, string? content, IFlatShape shape)
{
    private int visitors;

    [Exposed] public int layerId { get; set; } = layerId;

    /// <summary>The index of the area in its layer, from 1.</summary>
    [Exposed] public int areaId { get; set; } = areaId;

    [Exposed] public string? content { get; set; } = content;

    /// <summary>Whether the transform of any listener is inside the area.</summary>
    [Exposed] public bool casted { get; set; }

    internal bool Contains(Vector2 point) => shape.Contains(point);

    internal void CountVisitor(bool enters)
    {
        visitors += enters ? 1 : -1;
        casted = visitors > 0;
    }
}
