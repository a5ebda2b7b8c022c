namespace Engine.Animation;

/// <summary>Allows animation events to call a method by its name, with no argument, a text, a number, or the whole <see cref="ClipEvent"/>.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class CalledByClipsAttribute : Attribute;
