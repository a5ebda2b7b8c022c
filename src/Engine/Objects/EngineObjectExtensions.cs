namespace Engine.Objects;

public static class EngineObjectExtensions
{
    /// <summary>The object itself while it lives, a true null once it is destroyed: what <c>?.</c> and <c>??</c> need.</summary>
    public static T? OrNull<T>(this T? target) where T : EngineObject => target ? target : null;
}
