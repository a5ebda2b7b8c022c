using System.Globalization;
using System.Runtime.InteropServices;
using Engine.Graphics;
using Engine.Rendering;
using Engine.UI;
using Framework;
using KX.Core;
using KX.Game;
using KX.Utility;
using Scripting;

namespace KX.Manager;

// The part of the interface facade for images on interface elements, and for image files. Implemented in the folder Pictures.
public partial class UIManager
{
    private const float DefaultCacheTime = ResourceManager.DefaultCacheTime;

    // ---- Sprites on elements ---------------------------------------------------------------------------------

    [Exposed]
    public void LoadSprite(Image image, string atlasName, string spriteName, float cacheTime = DefaultCacheTime)
    {
        using var scope = new FunctionProfiler.Scope("LoadSprite", spriteName);
        SpriteAssigner.Show(image, SpriteAssigner.AtlasPath(atlasName), spriteName, cacheTime);
    }

    [Exposed] public void LoadSprite(Image image, string atlasName, int icon, float cacheTime = DefaultCacheTime) => SpriteAssigner.Show(image, SpriteAssigner.AtlasPath(atlasName), $"{icon}", cacheTime);

    [Exposed] public void LoadSprite(SpriteRenderer renderer, string atlasName, string spriteName, float cacheTime = DefaultCacheTime) => SpriteAssigner.Show(renderer, SpriteAssigner.AtlasPath(atlasName), spriteName, cacheTime);

    [Exposed] public void LoadSprite(SpriteRenderer renderer, string atlasName, int icon, float cacheTime = DefaultCacheTime) => SpriteAssigner.Show(renderer, SpriteAssigner.AtlasPath(atlasName), $"{icon}", cacheTime);

    [Exposed] public void LoadSprite(RawImage image, string atlasName, string spriteName, float cacheTime = DefaultCacheTime) => SpriteAssigner.Show(image, SpriteAssigner.AtlasPath(atlasName), spriteName, cacheTime);

    [Exposed]
    public void LoadSpriteAsync(Image image, string atlasName, string spriteName, float cacheTime = DefaultCacheTime, bool setNativeSize = false) =>
        SpriteAssigner.ShowAsync(image, SpriteAssigner.AtlasPath(atlasName), spriteName, cacheTime, setNativeSize);

    [Exposed]
    public void LoadSpriteAsync(RawImage image, string atlasName, string spriteName, float cacheTime = DefaultCacheTime, bool setNativeSize = false) =>
        SpriteAssigner.ShowAsync(image, SpriteAssigner.AtlasPath(atlasName), spriteName, cacheTime, setNativeSize);

    [Exposed] public void LoadImage(Image image, string imageName, string spriteName, float cacheTime = DefaultCacheTime) => SpriteAssigner.Show(image, SpriteAssigner.ImagePath(imageName, spriteName), spriteName, cacheTime);

    [Exposed] public void LoadImage(RawImage image, string imageName, string spriteName, float cacheTime = DefaultCacheTime) => SpriteAssigner.Show(image, SpriteAssigner.ImagePath(imageName, spriteName), spriteName, cacheTime);

    [Exposed]
    public void LoadImageAsync(Image image, string imageName, string spriteName, float cacheTime = DefaultCacheTime, bool setNativeSize = false) =>
        SpriteAssigner.ShowAsync(image, SpriteAssigner.ImagePath(imageName, spriteName), spriteName, cacheTime, setNativeSize);

    [Exposed]
    public void LoadImageAsync(RawImage image, string imageName, string spriteName, float cacheTime = DefaultCacheTime, bool setNativeSize = false) =>
        SpriteAssigner.ShowAsync(image, SpriteAssigner.ImagePath(imageName, spriteName), spriteName, cacheTime, setNativeSize);

    // ---- Sprites without an element --------------------------------------------------------------------------

    [Exposed] public Sprite? GetSprite(string atlasName, string spriteName) => Facade.GetManager<ResourcesManager>().LoadSprite(SpriteAssigner.AtlasPath(atlasName), spriteName);

    [Exposed]
    public BaseRequest GetSpriteReq(string atlasName, string spriteName, float cacheTime) =>
        Facade.GetManager<ResourcesManager>().LoadSpriteReq(SpriteAssigner.AtlasPath(atlasName), spriteName, cacheTime);

    /// <summary>Returns the sprite of the file "GUI/images/{imageName}/{spriteName}.png", or null if it is missing. Never releases it.</summary>
    /// <param name="view">Not used any more.</param>
    [Exposed] public Sprite? LoadSprite(UIView? view, string imageName, string spriteName) => Facade.GetManager<ResourcesManager>().LoadSprite(SpriteAssigner.ImagePath(imageName, spriteName), "");

    [Exposed]
    public BaseRequest LoadSpriteReq(UIView? view, string imageName, string spriteName, float cacheTime)
    {
        using var scope = new FunctionProfiler.Scope("LoadSpriteReq", spriteName);
        return Facade.GetManager<ResourcesManager>().LoadSpriteReq(SpriteAssigner.ImagePath(imageName, spriteName), "", cacheTime);
    }

    /// <summary>Creates a sprite from a list of colours, one for each pixel, row by row from the lower left corner.</summary>
    [Exposed]
    public Sprite TextureFromColorMap(LuaTable colors, int width, int height)
    {
        var pixels = new Color32[width * height];
        for (int i = 0; i < pixels.Length; i++) pixels[i] = (Color32)colors.Get<Color>(i + 1);
        var texture = new Texture2D(width, height) { Filter = TextureFilter.Point, Wrap = TextureWrap.Clamp };
        texture.SetData(MemoryMarshal.AsBytes<Color32>(pixels));
        return new Sprite(texture, new Rect(0, 0, width, height), Vector2.Zero);
    }

    // ---- Image files -----------------------------------------------------------------------------------------

    /// <summary>
    /// Saves a screenshot as a PNG file in the player's data folder. Then sends the message "SCREEN_SHOOT_SUCCESS" with the folder, the
    /// file name and the reason.
    /// </summary>
    /// <param name="screenShootName">The file name without extension; if empty, one is made from the current time.</param>
    [Exposed]
    public void ScreenShoot(string screenShootName, string reason)
    {
        string name = string.IsNullOrEmpty(screenShootName) ? $"duskravel{DateTime.UtcNow.ToFileTimeUtc().ToString(CultureInfo.InvariantCulture)}" : screenShootName;
        if (PictureFiles.Find(PictureFiles.Screenshots, name) is not { } file) return;
        StartRoutine(ScreenCapture.Take(picture =>
        {
            if (PictureFiles.Save(picture, file)) facade.SendMessageCommand("SCREEN_SHOOT_SUCCESS", new[] { Path.GetDirectoryName(file)!, Path.GetFileName(file), reason });
        }));
    }

    /// <summary>Shows an image file on a raw image.</summary>
    /// <param name="path">Relative to the player's data folder, or the absolute path of a file that scripts may read.</param>
    [Exposed]
    public void LoadPngByIO(string path, RawImage? rawImage)
    {
        if (rawImage && PictureFiles.Read(path) is { } picture) rawImage.Texture = picture;
    }

    /// <summary>Saves an image file to the photo library of the device.</summary>
    /// <param name="picPath">The image file, or the folder that contains it under the given name.</param>
    /// <param name="picName">The file name in the photo library.</param>
    [Exposed]
    public void SaveScreenShootToLocal(string picPath, string picName)
    {
        try
        {
            DeviceInfo.SaveScreenShootToLocal(picPath, picName);
        }
        catch (Exception exception)
        {
            GameLog.LogException(exception);
        }
    }

    /// <summary>
    /// Shows a sprite on a raw image, and saves its texture as a PNG file for sharing. If the file exists already, shows the file instead.
    /// </summary>
    [Exposed]
    public void GetSpriteReqAndSave(string imageName, string spriteName, RawImage? rawImage)
    {
        if (!rawImage || string.IsNullOrEmpty(spriteName) || PictureFiles.Find(PictureFiles.Shared, spriteName) is not { } file) return;
        if (ScriptPath.TryRead(file, out string? kept) && File.Exists(kept))
        {
            LoadPngByIO(file, rawImage);
            return;
        }

        var request = LoadSpriteReq(null, imageName, spriteName, DefaultCacheTime);
        DisposeOnDestroy.Add(rawImage.GameObject, request);
        if (request.asset is not Sprite sprite) return;
        rawImage.Texture = sprite.Texture;
        PictureFiles.Save(PictureFiles.Copy(sprite.Texture), file);
    }
}
