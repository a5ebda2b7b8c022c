namespace Engine.Objects;

/// <summary>Allows <c>?.</c>, <c>??</c> and <c>is null</c> on an engine object, though they don't treat a destroyed object as null.</summary>
/// <remarks>
/// For references that are cleared when the object is destroyed, or for which a destroyed object still counts. Set it on the
/// member that holds the object, or on the method or class with these operators. Without it, they don't compile on nullable fields,
/// properties and parameters; see <see cref="EngineObject"/>.
/// </remarks>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Parameter | AttributeTargets.Method | AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class BareReferenceAttribute : Attribute;
