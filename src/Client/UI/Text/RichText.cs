using Engine.Graphics;
using Engine.UI;

namespace KX.Utility;

/// <summary>Asked once before the first picture of an atlas is fetched.</summary>
public delegate void CustomAddAtlas(string atlas);

/// <summary>Told when nobody needs an atlas any more that was asked for.</summary>
public delegate void CustomClearAtlas(string atlas);

/// <summary>Fetches a picture.</summary>
public delegate Sprite? CustomGetSprite(string spriteName, string atlas);

/// <summary>A text with pictures, links and underlines in it.</summary>
[Exposed]
public class RichText : Label
{
    [Exposed] public CustomAddAtlas? customAddAtlas { get; set; }

    [Exposed] public CustomClearAtlas? customClearAtlas { get; set; }

    [Exposed] public CustomGetSprite? customGetSprite { get; set; }

    /// <summary>A link was clicked; with its name, or an empty text when it was none.</summary>
    [Exposed] public Action<string>? onHrefClick { get; set; }
}
