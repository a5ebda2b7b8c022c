namespace Engine.Objects;

/// <summary>Serializes a property, or a non-public field, in templates and scenes.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field, Inherited = false)]
public sealed class StoredAttribute : Attribute;
