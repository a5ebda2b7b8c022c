/*
 * Stores sprites and atlases, which hold no pixels but refer to other assets by link. A sprite is
 * a link to its texture and a SpriteLayout; an atlas is a counted list of links to sprites. Decode
 * only collects the link numbers, and Create looks them up.
 */
using Engine.Graphics;

namespace Engine.Assets.Kinds;

/// <summary>The asset type of sprites: regions of textures.</summary>
internal sealed class SpriteKind : AssetKind<Sprite, SpriteData>
{
    public override string Name => "sprite";

    protected override SpriteData Decode(AssetData data) => new(data.ReadLink(), data.Reader.Read<SpriteLayout>());

    protected override Sprite Create(SpriteData data, AssetLinks links)
    {
        // A sprite whose texture is missing keeps its stored area and shows the placeholder.
        var texture = links.Get<Texture>(data.Texture) ?? TextureKind.Missing;
        return new Sprite(texture, data.Layout.Area, data.Layout.Pivot, data.Layout.PixelsPerUnit, data.Layout.Border);
    }

    protected override void Encode(Sprite sprite, AssetWriter to)
    {
        to.WriteLink(sprite.Texture);
        to.Data.Write(new SpriteLayout(sprite.Area, sprite.Pivot, sprite.PixelsPerUnit, sprite.Border));
    }
}

internal sealed record SpriteData(int Texture, SpriteLayout Layout);

/// <summary>
/// Read and written as one value, so the order and types of its fields are part of the stored
/// format.
/// </summary>
internal readonly record struct SpriteLayout(Rect Area, Vector2 Pivot, float PixelsPerUnit, Vector4 Border);

/// <summary>The asset type of sprite atlases: named sprites that share a texture.</summary>
internal sealed class SpriteAtlasKind : AssetKind<SpriteAtlas, int[]>
{
    public override string Name => "atlas";

    protected override int[] Decode(AssetData data)
    {
        int[] sprites = new int[data.Reader.ReadLength()];
        for (int i = 0; i < sprites.Length; i++) sprites[i] = data.ReadLink();
        return sprites;
    }

    /// <summary>
    /// OfType drops the nulls of links that yield no sprite: five links with one missing give an
    /// atlas of four.
    /// </summary>
    protected override SpriteAtlas Create(int[] sprites, AssetLinks links) => new(sprites.Select(links.Get<Sprite>).OfType<Sprite>());

    protected override void Encode(SpriteAtlas atlas, AssetWriter to)
    {
        to.Data.WriteCount(atlas.Sprites.Count);
        foreach (var sprite in atlas.Sprites) to.WriteLink(sprite);
    }
}
