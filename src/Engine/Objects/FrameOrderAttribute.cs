namespace Engine.Objects;

/// <summary>
/// Sets the execution order of fixed steps, frames and late frames between types: lower first, 0 is the default. Within an order,
/// older objects run first.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class FrameOrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}
