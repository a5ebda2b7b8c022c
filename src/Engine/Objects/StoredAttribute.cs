namespace Engine.Objects;

/// <summary>Makes a property, or a field that is not public, part of what templates and scenes store.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field, Inherited = false)]
public sealed class StoredAttribute : Attribute;
