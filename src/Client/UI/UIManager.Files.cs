using System.Collections;
using System.Globalization;
using Engine.Graphics;
using Engine.UI;
using KX.Utility;

namespace KX.Manager;

// Pictures that are kept as files, and what is sent to the web.
public partial class UIManager
{
    private const string SharedPictures = "Common/BigImgShare";
    private const string Screenshots = "Common/ScreenShoot";

    /// <summary>Keeps a picture of this frame. "SCREEN_SHOOT_SUCCESS" tells its folder, its name and the reason.</summary>
    [Exposed] public void ScreenShoot(string screenShootName, string reason) => StartRoutine(CapTexture(screenShootName, reason));

    /// <summary>Shows a picture of the player's own folder.</summary>
    [Exposed]
    public void LoadPngByIO(string path, RawImage? rawImage)
    {
        if (!rawImage) return;
        string file = Path.GetRelativePath(Folders.Lasting, path);
        if (!SafePath.TryCombine(Folders.Lasting, file, out string? found) || !File.Exists(found) || Texture2D.Decode(File.ReadAllBytes(found)) is not { } picture)
        {
            GameLog.LogError(TAG, $"There is no picture {path} in the folder of the player.");
            return;
        }

        rawImage.Texture = picture;
    }

    /// <summary>Gives a picture to the device's own collection.</summary>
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

    /// <summary>Shows a picture of the game, and keeps it as a file to be shared.</summary>
    [Exposed]
    public void GetSpriteReqAndSave(string imageName, string spriteName, RawImage? rawImage)
    {
        if (!rawImage || string.IsNullOrEmpty(spriteName) || FileFor(SharedPictures, spriteName) is not { } file) return;
        if (File.Exists(file))
        {
            LoadPngByIO(file, rawImage);
            return;
        }

        var request = LoadSpriteReq(null, imageName, spriteName, -1);
        DisposeOnDestroy.Add(rawImage.GameObject, request);
        if (request.asset is not Sprite sprite) return;
        rawImage.Texture = sprite.Texture;
        Save(Copy(sprite.Texture), file);
    }

    /// <summary>Posts JSON. The answer is given also when none came, as an empty text; without an address there is none.</summary>
    [Exposed]
    public void SendWWWToToken(string url, byte[] sendData, Action<string>? callback) => StartRoutine(ToWWWBackToken(url, sendData, callback));

    private IEnumerator CapTexture(string name, string reason)
    {
        yield return WaitEndOfFrame.Instance;
        if (string.IsNullOrEmpty(name)) name = $"duskravel{DateTime.UtcNow.ToFileTimeUtc().ToString(CultureInfo.InvariantCulture)}";
        if (FileFor(Screenshots, name) is not { } file) yield break;
        var picture = new Texture2D(Screen.Width, Screen.Height, TextureFormat.Rgb8);
        picture.ReadFromScreen();
        if (Save(picture, file)) facade.SendMessageCommand("SCREEN_SHOOT_SUCCESS", new[] { Path.GetDirectoryName(file)!, Path.GetFileName(file), reason });
    }

    private static IEnumerator ToWWWBackToken(string url, byte[] data, Action<string>? callback)
    {
        if (string.IsNullOrEmpty(url))
        {
            GameLog.LogWarning("ToWWWBackToken url=null");
            yield break;
        }

        // What is sent may be a secret of the player's: only this machine may get it in the clear.
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || !(address.Scheme == Uri.UriSchemeHttps || (address.Scheme == Uri.UriSchemeHttp && address.IsLoopback)))
        {
            GameLog.LogError(TAG, "Nothing was sent: the address is not one of https.");
            callback?.Invoke("");
            yield break;
        }

        using var call = WebCall.Post(url, data, "application/json").Send();
        yield return call;
        if (call.Error is { } error) GameLog.LogError(TAG, error);
        callback?.Invoke(call.Text);
    }

    /// <summary>Names come from scripts, so they are names and nothing else.</summary>
    private static string? FileFor(string folder, string name)
    {
        if (SafePath.IsPlainName(name)) return $"{Folders.Lasting}/{folder}/{name}.png";
        GameLog.LogError(TAG, $"A picture can't be called {name}.");
        return null;
    }

    private static bool Save(Texture2D picture, string file)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllBytes(file, picture.EncodePng());
            return true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            GameLog.LogException(exception);
            return false;
        }
        finally
        {
            EngineObject.Destroy(picture);
        }
    }

    private static Texture2D Copy(Texture texture)
    {
        var target = RenderTexture.GetTemporary(new RenderTextureDescription(texture.Width, texture.Height));
        GraphicsDevice.Blit(texture, target);
        var copy = new Texture2D(texture.Width, texture.Height);
        copy.ReadFrom(target);
        RenderTexture.ReleaseTemporary(target);
        return copy;
    }
}
