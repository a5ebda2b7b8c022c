namespace Engine.Objects;

/// <summary>Says that null tests here mean the reference alone: whoever destroys the object clears it, or a destroyed one is to count as there.</summary>
/// <remarks>Put it on what holds the object, or on the method or class that does the tests. Without it the compiler refuses them; see <see cref="EngineObject"/>.</remarks>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Parameter | AttributeTargets.Method | AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class BareReferenceAttribute : Attribute;
