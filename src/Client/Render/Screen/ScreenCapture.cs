using System.Collections;
using Engine.Graphics;

namespace KX.Game;

/// <summary>Takes a picture of all that is on the screen.</summary>
internal static class ScreenCapture
{
    /// <summary>Gives that of this frame once it is complete. Whoever wants it runs the routine, and owns the picture.</summary>
    public static IEnumerator Take(Action<Texture2D>? onScreenCaptured)
    {
        yield return WaitEndOfFrame.Instance;
        var picture = new Texture2D(Screen.Width, Screen.Height, TextureFormat.Rgb8);
        picture.ReadFromScreen();
        onScreenCaptured?.Invoke(picture);
    }
}
