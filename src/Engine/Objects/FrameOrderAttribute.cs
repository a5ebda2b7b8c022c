namespace Engine.Objects;

/// <summary>Orders fixed steps, frames and late frames between types: lower runs first, 0 is the default, then age decides.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class FrameOrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}
