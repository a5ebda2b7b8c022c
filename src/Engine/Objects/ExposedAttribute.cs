namespace Engine.Objects;

/// <summary>Makes a type, or one of its members, accessible to scripts under its name in the code.</summary>
/// <remarks>On a type it exposes only the type itself: each member needs the attribute too.</remarks>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Interface | AttributeTargets.Enum
    | AttributeTargets.Constructor | AttributeTargets.Method | AttributeTargets.Property | AttributeTargets.Field
    | AttributeTargets.Event | AttributeTargets.Delegate, Inherited = false)]
public sealed class ExposedAttribute : Attribute;
