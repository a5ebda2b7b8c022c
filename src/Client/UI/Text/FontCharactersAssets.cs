using Engine.UI.Fonts;
using KX.Core;
using KX.Manager;
using KX.Utility;

namespace KX.Game;

/// <summary>The characters of a font that are preloaded, for each font size.</summary>
public sealed class FontCharactersAssets : DataAsset
{
    public string fontName = "";
    public List<int> fontSizeSet = [];

    /// <summary>The characters for the size at the same index of <see cref="fontSizeSet"/>.</summary>
    public List<string> charactersSet = [];

    /// <summary>Preloads the characters of a font: renders them into its texture before they are used.</summary>
    /// <param name="fontName">The file name in "GUI/fonts", without extension.</param>
    internal static void Prepare(string fontName)
    {
        var resources = Facade.GetManager<ResourcesManager>();
        if (resources.LoadAsset($"GUI/fonts/{fontName}.otf").res is not Font font)
        {
            GameLog.LogError($"{LogTexts.NoFont}{fontName}");
            return;
        }

        using var request = resources.LoadAsset($"GUI/fonts/{fontName}.asset");
        if (request.res is not FontCharactersAssets assets)
        {
            GameLog.LogError($"{LogTexts.NoCharactersOfFont}{fontName}");
            return;
        }

        foreach (var (characters, size) in assets.charactersSet.Zip(assets.fontSizeSet)) font.RequestCharacters(characters, size);
    }
}
