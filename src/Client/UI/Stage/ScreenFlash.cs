using Engine.UI;
using Engine.UI.Tweens;

namespace KX.Game;

/// <summary>Flashes the screen in a colour, even while the interface is hidden.</summary>
internal static class ScreenFlash
{
    /// <summary>Fades the screen to a colour and back.</summary>
    /// <param name="seconds">The duration of both together.</param>
    public static void Show(Color color, float seconds)
    {
        var cover = new GameObject("Flash");
        GameObject.KeepAcrossScenes(cover);
        cover.AddComponent<RectTransform>();
        var canvas = cover.AddComponent<Canvas>();
        (canvas.Mode, canvas.SortingOrder) = (CanvasMode.Screen, 1000);
        var imageObject = new GameObject("Sheet");
        var rect = imageObject.AddComponent<RectTransform>();
        rect.SetParent(cover.Transform, keepWorldPlacement: false);
        rect.Stretch();
        var image = imageObject.AddComponent<RawImage>();
        image.RaycastTarget = false;
        Tweener.Start(cover, seconds / 2, progress => image.Color = color.WithAlpha(progress), loops: 2, pingPong: true).Completed = () => EngineObject.Destroy(cover);
    }
}
