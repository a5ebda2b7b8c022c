namespace Engine.Objects;

/// <summary>
/// Sets when the components of a type run within each fixed step, frame and late frame: lower numbers first, 0 by default.
/// Components with the same number run from the oldest to the newest.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class FrameOrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}
