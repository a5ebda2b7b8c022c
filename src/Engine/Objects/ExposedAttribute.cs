namespace Engine.Objects;

/// <summary>Opens a type, or one of its members, to scripts under its name in the code.</summary>
/// <remarks>On a type it makes the type known; scripts then reach exactly the members that carry the mark themselves.</remarks>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Interface | AttributeTargets.Enum
    | AttributeTargets.Constructor | AttributeTargets.Method | AttributeTargets.Property | AttributeTargets.Field
    | AttributeTargets.Event | AttributeTargets.Delegate, Inherited = false)]
public sealed class ExposedAttribute : Attribute;
