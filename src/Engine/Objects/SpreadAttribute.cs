namespace Engine.Objects;

/// <summary>
/// Stores the fields of a record directly in the object that holds it (flattened), so that several types can share a set of
/// fields.
/// </summary>
[AttributeUsage(AttributeTargets.Field, Inherited = false)]
public sealed class SpreadAttribute : Attribute;
