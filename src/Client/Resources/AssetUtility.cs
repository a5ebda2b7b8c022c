using System.Diagnostics.CodeAnalysis;
using Engine.Assets;
using Engine.Graphics;

namespace Framework;

/// <summary>Reads bundles that hold a single text or texture.</summary>
public static class AssetUtility
{
    /// <summary>Reads the bytes of a bundle's first asset, and closes the bundle. Returns false when that isn't a text.</summary>
    internal static bool LoadBinText([NotNullWhen(true)] out byte[]? bytes, Bundle? bundle)
    {
        bytes = TakeText(bundle).OrNull()?.Bytes;
        return bytes is not null;
    }

    /// <summary>Reads the text of a bundle's first asset, and closes the bundle. Returns false when that isn't a text.</summary>
    public static bool LoadText([NotNullWhen(true)] out string? text, Bundle? bundle)
    {
        text = TakeText(bundle).OrNull()?.Text;
        return text is not null;
    }

    /// <summary>Loads a bundle's first asset; null when that isn't a texture. The bundle stays open for it.</summary>
    public static Texture? LoadTexture(Bundle? bundle) => LoadFirst<Texture>(bundle);

    private static TextAsset? TakeText(Bundle? bundle)
    {
        var text = LoadFirst<TextAsset>(bundle);
        if (bundle) bundle.Unload(withAssets: false);
        return text;
    }

    private static T? LoadFirst<T>(Bundle? bundle) where T : EngineObject =>
        bundle && bundle.AssetNames.Count > 0 ? bundle.Load<T>(bundle.AssetNames[0]) : null;
}
