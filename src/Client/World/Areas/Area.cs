using Engine.Physics;

namespace KX.Manager;

/// <summary>An area on the map that scripts use. Its content tells them what it is for.</summary>
[Exposed]
public sealed class Area(int layerId, int areaId, string? content, IFlatShape shape)
{
    private int visitors;

    [Exposed] public int layerId { get; set; } = layerId;

    /// <summary>Its index in the list of its layer, from 1.</summary>
    [Exposed] public int areaId { get; set; } = areaId;

    [Exposed] public string? content { get; set; } = content;

    /// <summary>Whether a listener's transform is in it.</summary>
    [Exposed] public bool casted { get; set; }

    internal bool Contains(Vector2 point) => shape.Contains(point);

    internal void CountVisitor(bool enters)
    {
        visitors += enters ? 1 : -1;
        casted = visitors > 0;
    }
}
