using Engine.Graphics;

namespace Recipes.People;

/// <summary>A make-up mask: ovals in red, green and blue. The player chooses a colour for each of the three.</summary>
public sealed class FacePicture : Recipe<Texture2D>
{
    public int Size = 128;

    /// <summary>
    /// The ovals in this colour channel, each as [centre x, centre y, width, height] in fractions of the texture. They lie on the right
    /// half, and are mirrored to the left one.
    /// </summary>
    public Vector4[] Red = [];
    public Vector4[] Green = [];
    public Vector4[] Blue = [];

    /// <summary>Softness of the ovals' edges: 1 fades from the centre on, values near 0 are sharp.</summary>
    public float Softness = 0.6f;

    protected override Texture2D Build(RecipeContext context)
    {
        var texture = new Texture2D(Size, Size, mips: true, isData: true) { Wrap = TextureWrap.Clamp, IsReadable = false };
        var pixels = new Color32[Size * Size];
        for (int i = 0; i < pixels.Length; i++)
        {
            var place = (new Vector2(i % Size, i / Size) + new Vector2(0.5f)) / Size;
            place.X = 0.5f + MathF.Abs(place.X - 0.5f);
            pixels[i] = (Color32)new Color(Cover(place, Red), Cover(place, Green), Cover(place, Blue));
        }

        texture.SetPixels(pixels);
        return texture;
    }

    private float Cover(Vector2 place, Vector4[] ovals)
    {
        float cover = 0;
        foreach (var oval in ovals)
        {
            var way = (place - new Vector2(oval.X, oval.Y)) / (new Vector2(oval.Z, oval.W) / 2);
            cover = MathF.Max(cover, Mathx.SmoothStep((1 - way.Length()) / Softness));
        }

        return cover;
    }
}
