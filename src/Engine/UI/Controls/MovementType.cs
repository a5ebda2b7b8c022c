namespace Engine.UI.Controls;

/// <summary>How a scroll view behaves at the ends of its content. The values are stored.</summary>
[Exposed]
public enum MovementType
{
    Unrestricted = 0,

    /// <summary>The content can be pulled slightly beyond its end and springs back.</summary>
    Elastic = 1,
    Clamped = 2,
}
