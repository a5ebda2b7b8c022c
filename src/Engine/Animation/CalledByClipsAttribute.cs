namespace Engine.Animation;

/// <summary>Lists a method for the events of clips. They call it by its name with nothing, a text, a number, or the whole <see cref="ClipEvent"/>.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class CalledByClipsAttribute : Attribute;
