using System.Collections;
using Engine.Graphics;

namespace KX.Game;

/// <summary>Takes screenshots of the window.</summary>
internal static class ScreenCapture
{
    /// <summary>Passes a screenshot of this frame to the callback once the frame is complete. The caller runs the routine, and owns the texture.</summary>
    public static IEnumerator Take(Action<Texture2D>? onScreenCaptured)
    {
        yield return WaitEndOfFrame.Instance;
        var picture = new Texture2D(Screen.Width, Screen.Height, TextureFormat.Rgb8);
        picture.ReadFromScreen();
        onScreenCaptured?.Invoke(picture);
    }
}
