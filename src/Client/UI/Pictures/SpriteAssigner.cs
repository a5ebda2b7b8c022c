using Engine.Graphics;
using Engine.Rendering;
using Engine.UI;
using Framework;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Shows sprites on elements of the interface. Each element keeps its sprite loaded.</summary>
internal static class SpriteAssigner
{
    // ---- Paths -----------------------------------------------------------------------------------------------

    public static string AtlasPath(string atlasName) => Facade.GetManager<ResourcesManager>().handler.GetUIAtlasBundleName(atlasName);

    public static string ImagePath(string imageName, string spriteName) => $"GUI/images/{imageName}/{spriteName}.png";

    // ---- Elements --------------------------------------------------------------------------------------------

    /// <summary>Loads and shows a sprite before the call returns, unless <see cref="ShowAsync"/> is loading it already.</summary>
    /// <param name="element">An image, a raw image or a sprite renderer.</param>
    /// <param name="file">The path of the image file or atlas that contains the sprite.</param>
    /// <param name="cacheTime">Seconds to keep the sprite loaded after its last use; -1 for the default.</param>
    public static void Show(Component element, string file, string spriteName, float cacheTime) =>
        LoaderOf(element, false).Load(PathOf(file, spriteName), typeof(Sprite), cacheTime);

    /// <summary>Shows a sprite as soon as it is loaded.</summary>
    /// <param name="file">The path of the image file or atlas that contains the sprite.</param>
    /// <param name="takesSize">Whether the element takes the size of its sprites. Decided by the first call for an element.</param>
    /// <param name="cacheTime">Seconds to keep the sprite loaded after its last use; -1 for the default.</param>
    public static void ShowAsync(Component element, string file, string spriteName, float cacheTime, bool takesSize) =>
        LoaderOf(element, takesSize).LoadAsync(PathOf(file, spriteName), typeof(Sprite), cacheTime);

    private static string PathOf(string file, string spriteName) => Facade.GetManager<ResourcesManager>().GetSpritePath(file, spriteName);

    private static SpriteLoader LoaderOf(Component element, bool takesSize)
    {
        if (element.GetComponent<SpriteLoader>() is { } known) return known;
        var loader = element.GameObject.AddComponent<SpriteLoader>();
        loader.SetElement(element, takesSize);
        return loader;
    }
}

/// <summary>Loads and shows the sprite of an element, and keeps it loaded. A copy of the element loads it again by itself.</summary>
internal sealed class SpriteLoader : AssetLoader
{
    [Stored] private Component? element;
    [Stored] private bool takesSize;
    [Stored] private string shown = "";

    /// <summary>Whether the sprite of a raw image is a region of a larger texture.</summary>
    [Stored] private bool showsPart;

    public SpriteLoader() => loadCallback = asset => SetSprite(asset as Sprite);

    public void SetElement(Component element, bool takesSize) => (this.element, this.takesSize) = (element, takesSize);

    protected override void OnAdded()
    {
        if (shown.Length > 0) Hold(shown, typeof(Sprite));
    }

    private void SetSprite(Sprite? sprite)
    {
        shown = sprite ? path : "";
        switch (element)
        {
            case Image image when image:
                image.Sprite = sprite;
                if (takesSize) image.SetNativeSize();
                break;
            case RawImage image when image && sprite:
                image.Texture = sprite.Texture;
                bool isPart = sprite.Area.Size != new Vector2(sprite.Texture.Width, sprite.Texture.Height);
                if (isPart || showsPart) image.UvRect = sprite.UvArea;
                showsPart = isPart;
                if (takesSize) image.SetNativeSize();
                break;
            case SpriteRenderer renderer when renderer:
                renderer.Sprite = sprite;
                break;
        }
    }
}
