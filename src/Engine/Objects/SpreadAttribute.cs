namespace Engine.Objects;

/// <summary>Stores the fields of a record as if they stood in the object that holds it, so that several can share them.</summary>
[AttributeUsage(AttributeTargets.Field, Inherited = false)]
public sealed class SpreadAttribute : Attribute;
