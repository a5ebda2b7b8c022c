using Engine.Graphics;
using Engine.UI;

namespace KX.Manager;

/// <summary>Assigns one sprite to raw images, whatever name they request.</summary>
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
