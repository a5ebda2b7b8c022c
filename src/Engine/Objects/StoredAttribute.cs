namespace Engine.Objects;

/// <summary>Serializes a property, or a non-public field, in templates, scenes and data assets.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field, Inherited = false)]
public sealed class StoredAttribute : Attribute;
