namespace Engine.Objects;

/// <summary>Excludes a public field from serialization in templates, scenes and data assets.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class RuntimeAttribute : Attribute;
