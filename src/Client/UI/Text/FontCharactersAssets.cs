using Engine.UI.Fonts;
using KX.Core;
using KX.Manager;
using KX.Utility;

namespace KX.Game;

/// <summary>The characters that a font is known to need, for each size.</summary>
public sealed class FontCharactersAssets : DataAsset
{
    public string fontName = "";
    public List<int> fontSizeSet = [];

    /// <summary>What is needed in the size at the same place of the other list.</summary>
    public List<string> charactersSet = [];

    /// <summary>Has a font draw its characters ahead of their use.</summary>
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
