namespace Engine.Objects;

/// <summary>Marks a plain class or struct whose public fields are stored in place, inside the component that holds it.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class RecordAttribute : Attribute;
