namespace Engine.Animation;

/// <summary>Something that happens at a moment of a clip: the call of a method that is marked with <see cref="CalledByClipsAttribute"/>.</summary>
/// <param name="Time">In seconds from the start of the clip.</param>
[Record]
public record struct ClipEvent(float Time, string Method, string Text = "", float Number = 0);
