using Engine.Graphics;
using Engine.UI;

namespace KX.Manager;

/// <summary>An atlas that keeps only the last added sprite, whatever its name. All instances share it.</summary>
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
