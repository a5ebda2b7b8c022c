namespace Engine.Objects;

/// <summary>Marks a plain class or struct that is serialized by value, inside the object that holds it.</summary>
/// <remarks>Its public fields and public auto-implemented properties are stored. A class needs a constructor without arguments.</remarks>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class RecordAttribute : Attribute;
