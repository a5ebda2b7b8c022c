namespace KX.Core;

/// <summary>The interface as the world knows it: something that can leave the picture to it, and come back.</summary>
public interface IStage
{
    void HideAllUI();

    void RestoreAllUI();

    /// <summary>Shows nothing but what tells of the loading.</summary>
    void HideChildCanvasInLoading();

    void ShowChildCanvasAfterLoading();

    /// <summary>Whether the picture follows the device when it is turned.</summary>
    bool ScreenAutoRotation();
}
