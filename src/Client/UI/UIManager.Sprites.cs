/*
 * Loads sprites, image files and interface prefabs for scripts. Most methods turn names into a
 * path through ResourcesManager and hand it to an AssetLoader component on the element's own game
 * object; that loader's callback then puts the loaded asset on the element. The loader is added on
 * the first load and reused afterwards, so it is the state that successive calls share. Other
 * methods bypass it and return a sprite or request straight to the caller, or build a sprite from
 * a script's colours. Prefabs are tied to a panel instead, whose destruction disposes of their
 * request.
 */
using System.Runtime.InteropServices;
using Engine.Graphics;
using Engine.Rendering;
using Engine.UI;
using Framework;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Manager;

// Pictures for the elements of the interface. Each element keeps what it shows loaded.
public partial class UIManager
{
    /// <summary>
    /// The default cacheTime. The methods here only pass it on, so AssetLoader decides what it
    /// means.
    /// </summary>
    private const float NoCache = -1;

    // ---- On elements -----------------------------------------------------------------------------------------

    [Exposed]
    public void LoadSprite(Image image, string atlasName, string spriteName, float cacheTime = NoCache)
    {
        // The scope closes when the method returns, so it spans the path lookup as well as the
        // load call.
        using var scope = new FunctionProfiler.Scope("LoadSprite", spriteName);
        Load(GetLoader(image), AtlasPath(atlasName, spriteName), cacheTime);
    }

    /// <summary>
    /// The number becomes the sprite's name in decimal digits: icon 1203 asks for the sprite
    /// "1203".
    /// </summary>
    [Exposed] public void LoadSprite(Image image, string atlasName, int icon, float cacheTime = NoCache) => Load(GetLoader(image), AtlasPath(atlasName, $"{icon}"), cacheTime);

    [Exposed] public void LoadSprite(SpriteRenderer renderer, string atlasName, string spriteName, float cacheTime = NoCache) => Load(GetLoader(renderer), AtlasPath(atlasName, spriteName), cacheTime);

    [Exposed] public void LoadSprite(SpriteRenderer renderer, string atlasName, int icon, float cacheTime = NoCache) => Load(GetLoader(renderer), AtlasPath(atlasName, $"{icon}"), cacheTime);

    [Exposed] public void LoadSprite(RawImage image, string atlasName, string spriteName, float cacheTime = NoCache) => Load(GetLoader(image), AtlasPath(atlasName, spriteName), cacheTime);

    [Exposed]
    public void LoadSpriteAsync(Image image, string atlasName, string spriteName, float cacheTime = NoCache, bool setNativeSize = false) =>
        LoadAsync(GetLoader(image, setNativeSize), AtlasPath(atlasName, spriteName), cacheTime);

    [Exposed]
    public void LoadSpriteAsync(RawImage image, string atlasName, string spriteName, float cacheTime = NoCache, bool setNativeSize = false) =>
        LoadAsync(GetLoader(image, setNativeSize), AtlasPath(atlasName, spriteName), cacheTime);

    [Exposed] public void LoadImage(Image image, string imageName, string spriteName, float cacheTime = NoCache) => Load(GetLoader(image), PicturePath(imageName, spriteName), cacheTime);

    [Exposed] public void LoadImage(RawImage image, string imageName, string spriteName, float cacheTime = NoCache) => Load(GetLoader(image), PicturePath(imageName, spriteName), cacheTime);

    [Exposed]
    public void LoadImageAsync(Image image, string imageName, string spriteName, float cacheTime = NoCache, bool setNativeSize = false) =>
        LoadAsync(GetLoader(image, setNativeSize), PicturePath(imageName, spriteName), cacheTime);

    [Exposed]
    public void LoadImageAsync(RawImage image, string imageName, string spriteName, float cacheTime = NoCache, bool setNativeSize = false) =>
        LoadAsync(GetLoader(image, setNativeSize), PicturePath(imageName, spriteName), cacheTime);

    /// <summary>
    /// Returns nothing, because the result reaches the element through the callback that GetLoader
    /// installed.
    /// </summary>
    private static void Load(AssetLoader loader, string path, float cacheTime) => loader.Load(path, typeof(Sprite), cacheTime);

    private static void LoadAsync(AssetLoader loader, string path, float cacheTime) => loader.LoadAsync(path, typeof(Sprite), cacheTime);

    /// <summary>Whether an element takes the size of its pictures is settled with the first one.</summary>
    private static AssetLoader GetLoader(Image image, bool setNativeSize = false) => GetLoader(image, asset =>
    {
        // A missing asset, or one that isn't a sprite, becomes null here, so the previous picture
        // is removed.
        image.Sprite = asset as Sprite;
        // Has to follow the assignment, since the native size comes from the sprite that is now
        // set.
        if (setNativeSize) image.SetNativeSize();
    });

    private static AssetLoader GetLoader(RawImage image, bool setNativeSize = false) => GetLoader(image, asset =>
    {
        // Unlike an Image, a RawImage keeps its previous texture when no sprite arrives.
        if (asset is not Sprite sprite) return;
        image.Texture = sprite.Texture;
        if (setNativeSize) image.SetNativeSize();
    });

    private static AssetLoader GetLoader(SpriteRenderer renderer) => GetLoader(renderer, asset => renderer.Sprite = asset as Sprite);

    private static AssetLoader GetLoader(Component element, Action<EngineObject?> show)
    {
        // A known loader keeps its first callback, and the new one is dropped. For example, after
        // a plain LoadSprite on an image, LoadSpriteAsync with setNativeSize true still leaves the
        // size alone, because the stored callback captured false.
        if (element.GetComponent<AssetLoader>() is { } known) return known;
        var loader = element.GameObject.AddComponent<AssetLoader>();
        loader.loadCallback = asset =>
        {
            // An asynchronous load can finish after the element was destroyed; the asset is then
            // ignored.
            if (element) show(asset);
        };
        return loader;
    }

    // ---- By themselves ---------------------------------------------------------------------------------------

    [Exposed] public Sprite? GetSprite(string atlasName, string spriteName) => Facade.GetManager<ResourcesManager>().LoadSprite(AtlasPath(atlasName), spriteName);

    /// <summary>
    /// No loader is attached to an element here, so the caller has to keep track of the request.
    /// </summary>
    [Exposed] public BaseRequest GetSpriteReq(string atlasName, string spriteName, float cacheTime) => Facade.GetManager<ResourcesManager>().LoadSpriteReq(AtlasPath(atlasName), spriteName, cacheTime);

    /// <param name="view">Without a meaning any more.</param>
    [Exposed] public Sprite? LoadSprite(UIView? view, string imageName, string spriteName) => Facade.GetManager<ResourcesManager>().LoadSprite(PictureFile(imageName, spriteName), "");

    [Exposed]
    public BaseRequest LoadSpriteReq(UIView? view, string imageName, string spriteName, float cacheTime)
    {
        // Covers only the creation of the request, not the loading that may continue after the
        // return.
        using var scope = new FunctionProfiler.Scope("LoadSpriteReq", spriteName);
        return Facade.GetManager<ResourcesManager>().LoadSpriteReq(PictureFile(imageName, spriteName), "", cacheTime);
    }

    /// <summary>Makes a sprite out of colours, row by row from the lower left corner.</summary>
    [Exposed]
    public Sprite TextureFromColorMap(LuaTable colors, int width, int height)
    {
        var pixels = new Color32[width * height];
        // Script tables count from 1, the array from 0. The pixel at column x and row y has the
        // key y * width + x + 1: with a width of 4, column 1 of row 2 is key 10. The table needs
        // width * height entries.
        for (int i = 0; i < pixels.Length; i++) pixels[i] = (Color32)colors.Get<Color>(i + 1);
        // Point filtering keeps the pixels sharp when enlarged, and clamping stops opposite edges
        // from blending.
        var texture = new Texture2D(width, height) { Filter = TextureFilter.Point, Wrap = TextureWrap.Clamp };
        // Views the pixel array as bytes without copying it, so the order of the pixels is kept.
        texture.SetData(MemoryMarshal.AsBytes<Color32>(pixels));
        return new Sprite(texture, new Rect(0, 0, width, height), Vector2.Zero);
    }

    private static string AtlasPath(string atlasName) => Facade.GetManager<ResourcesManager>().handler.GetUIAtlasBundleName(atlasName);

    /// <summary>
    /// Works in two steps: the handler maps the atlas to its bundle name, then the sprite's path is
    /// formed from that.
    /// </summary>
    private static string AtlasPath(string atlasName, string spriteName) => Facade.GetManager<ResourcesManager>().GetSpritePath(AtlasPath(atlasName), spriteName);

    private static string PictureFile(string imageName, string spriteName) => $"GUI/images/{imageName}/{spriteName}.png";

    /// <summary>
    /// The sprite name is used twice, for the file and for the sprite inside it: "shop" and
    /// "banner" give the file GUI/images/shop/banner.png with the sprite "banner".
    /// </summary>
    private static string PicturePath(string imageName, string spriteName) =>
        Facade.GetManager<ResourcesManager>().GetSpritePath(PictureFile(imageName, spriteName), spriteName);

    // ---- Templates -------------------------------------------------------------------------------------------

    /// <summary>Gives an effect for the interface, to be copied. It stays loaded as long as the panel is there.</summary>
    [Exposed] public GameObject? LoadUIEffect(UIView view, string name) => LoadPrefab(view, $"Effect/prefabs/ui/{name}.prefab");

    [Exposed] public GameObject? LoadUIItem(UIView view, string name) => LoadPrefab(view, Facade.GetManager<ResourcesManager>().handler.GetPanelBundleName(name));

    /// <summary>
    /// Returns the loaded template itself, not an instance. Callers must expect null, since a
    /// failure is only logged. Each call adds a further request to the panel, even for a name
    /// loaded before.
    /// </summary>
    private static GameObject? LoadPrefab(UIView view, string path)
    {
        var request = Facade.GetManager<ResourcesManager>().LoadAsset(path);
        // Registered before the check, so that a failed request is also disposed of with the
        // panel.
        DisposeOnDestroy.Add(view.GameObject, request);
        if (!request.gameObject) GameLog.LogError($"load error! path: {path}");
        return request.gameObject;
    }
}
