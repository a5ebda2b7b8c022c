namespace Engine.Objects;

/// <summary>Marks a plain class or struct whose public fields are stored in place, inside the component that holds it.</summary>
/// <remarks>A class needs a constructor without arguments. Public properties that merely hold a value count as fields.</remarks>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class RecordAttribute : Attribute;
