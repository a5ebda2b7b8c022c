using Engine.Graphics;
using Engine.Rendering;
using Engine.UI;
using Framework;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Pictures for the elements of the interface. Each element keeps what it shows loaded.</summary>
internal static class SpriteShelf
{
    // ---- Where they lie --------------------------------------------------------------------------------------

    public static string Atlas(string atlasName) => Facade.GetManager<ResourcesManager>().handler.GetUIAtlasBundleName(atlasName);

    public static string Picture(string imageName, string spriteName) => $"GUI/images/{imageName}/{spriteName}.png";

    // ---- On elements -----------------------------------------------------------------------------------------

    /// <summary>Shows a sprite within the call.</summary>
    /// <param name="element">An image, a raw image or a sprite renderer.</param>
    public static void Show(Component element, string file, string spriteName, float cacheTime) =>
        LoaderOf(element, false).Load(PathOf(file, spriteName), typeof(Sprite), cacheTime);

    /// <summary>Shows a sprite as soon as it is loaded.</summary>
    /// <param name="takesSize">The element takes the size of its pictures. That is settled with the first one.</param>
    public static void ShowSoon(Component element, string file, string spriteName, float cacheTime, bool takesSize) =>
        LoaderOf(element, takesSize).LoadAsync(PathOf(file, spriteName), typeof(Sprite), cacheTime);

    private static string PathOf(string file, string spriteName) => Facade.GetManager<ResourcesManager>().GetSpritePath(file, spriteName);

    private static AssetLoader LoaderOf(Component element, bool takesSize)
    {
        if (element.GetComponent<AssetLoader>() is { } known) return known;
        var loader = element.GameObject.AddComponent<AssetLoader>();
        loader.loadCallback = asset => Put(element, asset as Sprite, takesSize);
        return loader;
    }

    private static void Put(Component element, Sprite? sprite, bool takesSize)
    {
        switch (element)
        {
            case Image image when image:
                image.Sprite = sprite;
                if (takesSize) image.SetNativeSize();
                break;
            case RawImage image when image && sprite:
                image.Texture = sprite.Texture;
                if (takesSize) image.SetNativeSize();
                break;
            case SpriteRenderer renderer when renderer:
                renderer.Sprite = sprite;
                break;
        }
    }
}
