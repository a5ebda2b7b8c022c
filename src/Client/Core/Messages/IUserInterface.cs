namespace KX.Core;

/// <summary>The interface as the world knows it: something that can leave the picture to it, and come back.</summary>
internal interface IUserInterface
{
    void HideAllUI();

    void RestoreAllUI();

    /// <summary>Shows nothing but what tells of the loading.</summary>
    void HideChildCanvasInLoading();

    void ShowChildCanvasAfterLoading();

    /// <summary>Covers everything with a colour and uncovers it again.</summary>
    /// <param name="seconds">Until that is over.</param>
    void Flash(Color color, float seconds);

    /// <summary>Whether the picture follows the device when it is turned.</summary>
    bool ScreenAutoRotation();
}
