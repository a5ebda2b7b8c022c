namespace KX.Core;

/// <summary>The user interface, as far as the game world needs it: hiding and showing panels, and covering the screen.</summary>
internal interface IUserInterface
{
    void HideAllUI();

    void RestoreAllUI();

    /// <summary>Hides the interface, except the loading screen.</summary>
    void HideChildCanvasInLoading();

    void ShowChildCanvasAfterLoading();

    /// <summary>Fades the screen to a colour and back.</summary>
    /// <param name="seconds">The duration of both together.</param>
    void Flash(Color color, float seconds);

    /// <summary>Whether the screen orientation follows the rotation of the device.</summary>
    bool ScreenAutoRotation();
}
