/*
 * Finds sprites by name, regardless of case, in a dictionary that only the constructor fills.
 */
namespace Engine.Graphics;

/// <summary>A sprite atlas: named sprites that share a texture.</summary>
[Exposed]
public sealed class SpriteAtlas : EngineObject
{
    private readonly Dictionary<string, Sprite> sprites = new(StringComparer.OrdinalIgnoreCase);

    public SpriteAtlas(IEnumerable<Sprite> sprites)
    {
        // The last sprite of a name wins: "Icon" followed by "icon" leaves one entry, the second.
        foreach (var sprite in sprites) this.sprites[sprite.Name] = sprite;
    }

    public IReadOnlyCollection<Sprite> Sprites => sprites.Values;

    [Exposed] public int Count => sprites.Count;

    [Exposed]
    public Sprite? Get(string name) => sprites.GetValueOrDefault(name);
}
