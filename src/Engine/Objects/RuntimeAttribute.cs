namespace Engine.Objects;

/// <summary>Keeps a public field of a component or data asset out of templates and scenes.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class RuntimeAttribute : Attribute;
