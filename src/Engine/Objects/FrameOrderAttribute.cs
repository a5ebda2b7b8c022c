namespace Engine.Objects;

/// <summary>
/// Sets the execution order of fixed steps, frames and late frames between types: lower first, 0 is the default. Components with the
/// same order run from the oldest to the newest.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class FrameOrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}
