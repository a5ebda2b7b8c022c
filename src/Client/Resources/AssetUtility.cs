using System.Diagnostics.CodeAnalysis;
using Engine.Assets;
using Engine.Graphics;

namespace Framework;

/// <summary>Reads the one thing that small bundles hold.</summary>
public static class AssetUtility
{
    /// <summary>Takes the bytes of the first text out of a bundle, and closes that.</summary>
    internal static bool LoadBinText([NotNullWhen(true)] out byte[]? bytes, Bundle? bundle)
    {
        bytes = TakeText(bundle).OrNull()?.Bytes;
        return bytes is not null;
    }

    /// <summary>Takes the first text out of a bundle, and closes that.</summary>
    public static bool LoadText([NotNullWhen(true)] out string? text, Bundle? bundle)
    {
        text = TakeText(bundle).OrNull()?.Text;
        return text is not null;
    }

    /// <summary>The first texture of a bundle, which stays open for it.</summary>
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
