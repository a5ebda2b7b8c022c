namespace Engine.Objects;

/// <summary>States that null tests here compare the reference only, so that a destroyed object doesn't count as null.</summary>
/// <remarks>
/// For references that are cleared when the object is destroyed, or for which a destroyed object still counts. Set it on the
/// member that holds the object, or on the method or class with the tests. Without it the compiler refuses them; see
/// <see cref="EngineObject"/>.
/// </remarks>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Parameter | AttributeTargets.Method | AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class BareReferenceAttribute : Attribute;
