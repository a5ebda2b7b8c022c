namespace Engine.Objects;

/// <summary>Excludes a public field of a component or data asset from serialization in templates and scenes.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class RuntimeAttribute : Attribute;
