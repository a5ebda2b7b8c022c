namespace Engine.Objects;

/// <summary>Makes a type, or one of its members, accessible to scripts under its name in the code.</summary>
/// <remarks>A class exposes only its members that have the attribute too; a struct nearly all public members, an enum all values.</remarks>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Interface | AttributeTargets.Enum
    | AttributeTargets.Constructor | AttributeTargets.Method | AttributeTargets.Property | AttributeTargets.Field
    | AttributeTargets.Event | AttributeTargets.Delegate, Inherited = false)]
public sealed class ExposedAttribute : Attribute;
