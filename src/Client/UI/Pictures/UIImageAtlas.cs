using Engine.Graphics;
using Engine.UI;

namespace KX.Manager;

/// <summary>An atlas with a single sprite, shared by all instances: images show the texture of the last one added, whatever its name.</summary>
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
