using Engine.Graphics;
using Engine.UI;

namespace KX.Manager;

/// <summary>Shows the sprite that was added last on raw images, whatever name they request. All instances share this sprite.</summary>
[Exposed]
public class UIImageAtlas : Behaviour
{
    private static Sprite? s;

    [Exposed] public void AddSprite(string name, Sprite sprite) => s = sprite;

    [Exposed]
    public bool SetSprite(string name, RawImage image)
    {
        image.Texture = s.OrNull()?.Texture;
        return true;
    }

    protected override void OnDestroy() => s = null;
}
