namespace Engine.UI.Controls;

/// <summary>What a scroll view does at the ends of its content.</summary>
[Exposed]
public enum MovementType
{
    Unrestricted = 0,

    /// <summary>Lets it be pulled a little beyond them, and takes it back.</summary>
    Elastic = 1,
    Clamped = 2,
}
