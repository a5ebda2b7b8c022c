namespace KX.Core;

/// <summary>Where all code says whether the developers' window is wanted. The window itself stands far above, and listens.</summary>
internal static class DeveloperTools
{
    static DeveloperTools() => Facade.Over += static () => Shown = null;

    public static event Action<bool>? Shown;

    public static void Show(bool isShown) => Shown?.Invoke(isShown);
}
