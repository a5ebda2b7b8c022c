using Engine.Graphics;
using Engine.UI;

namespace KX.Manager;

/// <summary>Shows a texture on raw images: that of the sprite that was last added to any instance. The names of sprites are ignored.</summary>
[Exposed]
public class UIImageAtlas : Behaviour
{
    private static Sprite? sharedSprite;

    [Exposed] public void AddSprite(string name, Sprite sprite) => sharedSprite = sprite;

    [Exposed]
    public bool SetSprite(string name, RawImage image)
    {
        image.Texture = sharedSprite.OrNull()?.Texture;
        return true;
    }

    protected override void OnDestroy() => sharedSprite = null;
}
