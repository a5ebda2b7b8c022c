namespace KX.Core;

/// <summary>Shows or hides the developers' window, through an event since the window belongs to a higher layer.</summary>
internal static class DeveloperTools
{
    static DeveloperTools() => Facade.Over += static () => Shown = null;

    public static event Action<bool>? Shown;

    public static void Show(bool isShown) => Shown?.Invoke(isShown);
}
