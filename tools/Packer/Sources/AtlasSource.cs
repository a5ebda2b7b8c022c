/*
 * Packs the images that a pattern finds into one texture, and adds that texture, the sprites cut
 * from it and a SpriteAtlas that lists them. Pack reads the images with their settings; Build
 * sorts them, lets Arrange choose the places and the size, copies the pixels and has Cut make the
 * sprites. Places belong to pictures by index, so the list must keep its order once Arrange has
 * run.
 */
using Engine.Graphics;

namespace Packer.Sources;

/// <summary>Sprite atlases: { "pictures": "common/*.png" } arranges images on one texture.</summary>
internal sealed class AtlasSource : SourceKind
{
    /// <summary>Empty pixels between images, so that neighbours don't bleed into each other at the edges.</summary>
    private const int Gap = 2;

    public override IReadOnlyList<string> Extensions => [".atlas"];

    public override IReadOnlyList<string> Kinds => ["atlas", "sprite", "texture"];

    public override void Pack(Source source)
    {
        var json = source.ReadJson();
        string pattern = json.TryGetProperty("pictures", out var given) ? given.ToString() : "*.png";
        var pictures = new List<(string Name, Texture2D Texture, PictureSettings Settings)>();
        foreach (string path in source.FindAll(pattern))
        {
            var picture = source.OpenQuietly(path);
            var settings = PictureSettings.Of(picture);
            // An image that yields no texture is left out, and the others are still packed.
            if (Read(picture, settings) is { } texture) pictures.Add((Path.GetFileNameWithoutExtension(path), texture, settings));
        }

        if (pictures.Count == 0)
        {
            source.Report($"there are no images that match {pattern}.");
            return;
        }

        Build(pictures, source);
    }

    /// <summary>Reads an image file, or generates the image of a ".texture" file with its recipe.</summary>
    private static Texture2D? Read(Source picture, PictureSettings settings) => Path.GetExtension(picture.Path) == ".texture"
        ? (Texture2D?)picture.Make(picture.ReadJson(), typeof(Texture2D))
        : PictureSource.Read(picture, settings);

    private static void Build(List<(string Name, Texture2D Texture, PictureSettings Settings)> pictures, Source source)
    {
        // Arrange relies on this order: a row is as high as its tallest image, so neighbours of
        // similar height waste little space.
        pictures.Sort(static (a, b) => b.Texture.Height.CompareTo(a.Texture.Height));
        var (width, height, places) = Arrange([.. pictures.Select(static picture => (picture.Texture.Width, picture.Texture.Height))]);
        var whole = new Texture2D(width, height) { Name = Path.GetFileName(source.Name), Wrap = TextureWrap.Clamp, IsReadable = false };
        for (int i = 0; i < pictures.Count; i++)
        {
            var texture = pictures[i].Texture;
            whole.SetData(places[i].X, places[i].Y, texture.Width, texture.Height, texture.Data);
        }

        source.Add(source.Name, whole);
        // Cut runs lazily, so ToList is needed: without it, each pass over the sprites would
        // create new ones, and the atlas would hold other objects than those added here.
        var sprites = pictures.Zip(places).SelectMany(one => Cut(whole, one.First, one.Second)).ToList();
        foreach (var sprite in sprites) source.Add(sprite.Name, sprite);
        source.Add(source.Name, new SpriteAtlas(sprites));
    }

    private static IEnumerable<Sprite> Cut(Texture2D whole, (string Name, Texture2D Texture, PictureSettings Settings) picture, (int X, int Y) place)
    {
        var (name, texture, settings) = picture;
        // Frames lie side by side in equal widths: an image 256 wide with 4 moments gives 64 each,
        // and frame 2 starts 128 to the right of the image's place.
        int width = texture.Width / settings.Moments;
        for (int i = 0; i < settings.Moments; i++)
        {
            var sprite = settings.CreateSprite(whole, new Rect(place.X + (i * width), place.Y, width, texture.Height));
            sprite.Name = settings.Moments == 1 ? name : $"{name}_{i}";
            yield return sprite;
        }
    }

    /// <summary>Arranges boxes, sorted by descending height, in rows on an area whose sides are powers of two.</summary>
    private static (int Width, int Height, (int X, int Y)[] Places) Arrange((int Width, int Height)[] boxes)
    {
        // No side is tried that is narrower than the widest box, so a box fits at least into an
        // empty row.
        int widest = boxes.Max(static box => box.Width) + Gap;
        long area = boxes.Sum(static box => (long)(box.Width + Gap) * (box.Height + Gap));
        // The search starts at the side of a square with the area of all boxes and their gaps.
        // Three boxes of 100 × 60 take 3 × 102 × 62 = 18972, whose root is 137, so the first side
        // is 256.
        for (int side = (int)BitOperations.RoundUpToPowerOf2((uint)Math.Max(widest, (int)Math.Sqrt(area))); ; side *= 2)
        {
            var places = new (int X, int Y)[boxes.Length];
            int x = 0, y = 0, row = 0;
            for (int i = 0; i < boxes.Length; i++)
            {
                // The gap after a box isn't counted here, so a box may touch the right edge. With
                // side 256, boxes 100 wide go to x = 0 and 102; the third would end at 304 and
                // starts a new row.
                if (x + boxes[i].Width > side)
                {
                    (x, y, row) = (0, y + row + Gap, 0);
                }

                places[i] = (x, y);
                x += boxes[i].Width + Gap;
                row = Math.Max(row, boxes[i].Height);
            }

            // The height is rounded up by itself and may be less than the width: two rows of 60
            // with a gap end at 122, which gives 256 × 128. If the rows don't fit, all boxes are
            // placed afresh on twice the side.
            if (y + row <= side) return (side, (int)BitOperations.RoundUpToPowerOf2((uint)(y + row)), places);
        }
    }
}
