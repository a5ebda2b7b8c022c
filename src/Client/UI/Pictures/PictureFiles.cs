using Engine.Graphics;
using KX.Utility;

namespace KX.Manager;

/// <summary>Finds, reads and writes image files in the player's data folder.</summary>
internal static class PictureFiles
{
    public const string Shared = "Common/BigImgShare";
    public const string Screenshots = "Common/ScreenShoot";

    /// <summary>
    /// Returns the path of a PNG file, whether or not the file exists. Returns null when the name isn't a plain file name, since names come from
    /// scripts.
    /// </summary>
    /// <param name="folder">Relative to the player's data folder.</param>
    /// <param name="name">The file name without extension.</param>
    public static string? Find(string folder, string name)
    {
        if (SafePath.IsPlainName(name)) return $"{Folders.Lasting}/{folder}/{name}.png";
        GameLog.LogError($"\"{name}\" is not a valid name for an image file.");
        return null;
    }

    public static Texture2D? Read(string path)
    {
        if (ScriptPath.TryRead(path, out string? file) && File.Exists(file) && Texture2D.Decode(File.ReadAllBytes(file)) is { } image) return image;
        GameLog.LogError($"There is no image {path} in the player's data folder.");
        return null;
    }

    /// <summary>
    /// Writes an image to a PNG file, and destroys the image in any case. When writing fails, keeps the old file, logs the error and returns false.
    /// </summary>
    public static bool Save(Texture2D image, string file) => Save(image, file, out _);

    /// <inheritdoc cref="Save(Texture2D, string)"/>
    /// <param name="problem">A message for the player that says why writing failed; null if it didn't.</param>
    public static bool Save(Texture2D image, string file, out string? problem)
    {
        try
        {
            SafeFile.Write(file, image.EncodePng());
            problem = null;
            return true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            GameLog.LogException(exception);
            problem = FileProblem.Explain(exception, Folders.Lasting);
            return false;
        }
        finally
        {
            EngineObject.Destroy(image);
        }
    }

    /// <summary>Returns a readable copy of a texture whose pixels only the GPU can read. It has display colours, as image files do.</summary>
    public static Texture2D Copy(Texture texture)
    {
        var target = RenderTexture.GetTemporary(new RenderTextureDescription(texture.Width, texture.Height) { IsEncoded = true });
        GraphicsDevice.Blit(texture, target);
        var copy = new Texture2D(texture.Width, texture.Height);
        copy.ReadFrom(target);
        RenderTexture.ReleaseTemporary(target);
        return copy;
    }
}
