namespace Engine.Animation;

/// <summary>An animation event: calls a method marked with <see cref="CalledByClipsAttribute"/> at a time of a clip.</summary>
/// <param name="Time">In seconds from the start of the clip.</param>
[Record]
public record struct ClipEvent(float Time, string Method, string Text = "", float Number = 0);
