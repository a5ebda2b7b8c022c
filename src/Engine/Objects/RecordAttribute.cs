namespace Engine.Objects;

/// <summary>Marks a plain class or struct that is serialized by value, inside the component that holds it.</summary>
/// <remarks>Stored are its public fields and auto-implemented properties. A class needs a constructor without arguments.</remarks>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class RecordAttribute : Attribute;
