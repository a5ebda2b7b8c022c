namespace Engine.Objects;

/// <summary>Permits null tests that compare the reference only (<c>?.</c>, <c>??</c>, <c>is null</c>): a destroyed object isn't null there.</summary>
/// <remarks>
/// For references that are cleared when the object is destroyed, or for which a destroyed object still counts. Set it on the
/// member that holds the object, or on the method or class with the tests. Without it the compiler refuses such tests; see
/// <see cref="EngineObject"/>.
/// </remarks>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Parameter | AttributeTargets.Method | AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class BareReferenceAttribute : Attribute;
