namespace Engine.Objects;

public static class EngineObjectExtensions
{
    /// <summary>Returns the object, or a real null if it is destroyed, as <c>?.</c> and <c>??</c> need it.</summary>
    public static T? OrNull<T>(this T? target) where T : EngineObject => target ? target : null;
}
