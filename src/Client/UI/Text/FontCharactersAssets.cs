namespace KX.Game;

/// <summary>The characters that a font is known to need, for each size.</summary>
public sealed class FontCharactersAssets : DataAsset
{
    public string fontName = "";
    public List<int> fontSizeSet = [];

    /// <summary>What is needed in the size at the same place of the other list.</summary>
    public List<string> charactersSet = [];
}
