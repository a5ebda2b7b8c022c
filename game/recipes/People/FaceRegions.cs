using Engine.Graphics;

namespace Recipes.People;

/// <summary>A texture with the face part at each position: a grey of (index + 0.5) / 32, or transparent where there is none.</summary>
public sealed class FaceRegions : Recipe<Texture2D>
{
    private const int Size = 128;

    protected override Texture2D Build(RecipeContext context)
    {
        var texture = new Texture2D(Size, Size, isData: true) { Wrap = TextureWrap.Clamp, Filter = TextureFilter.Point };
        var pixels = new Color32[Size * Size];
        for (int i = 0; i < pixels.Length; i++)
        {
            var place = Face.FromTextureCoordinates(((i % Size) + 0.5f) / Size, ((i / Size) + 0.5f) / Size);
            for (int part = 0; part < Face.Parts.Count; part++)
            {
                var (_, middle, reach) = Face.Parts[part];
                var way = new Vector2(MathF.Abs(place.X) - middle.X, place.Y - middle.Y) / new Vector2(reach.X, reach.Y);
                if (way.LengthSquared() < 1) pixels[i] = (Color32)(Color.White * ((part + 0.5f) / 32)).WithAlpha(1);
            }
        }

        texture.SetPixels(pixels);
        return texture;
    }
}

/// <summary>Colliders around the parts of a face, for the bone of the head. Raycasts use them to find the part under the pointer.</summary>
public sealed class FaceBodies : Recipe<GameObject>
{
    protected override GameObject Build(RecipeContext context)
    {
        var face = context.CreateObject(nameof(FaceBodies));
        for (int i = 0; i < Face.Parts.Count; i++)
        {
            var (name, place, reach) = Face.Parts[i];
            var body = new MeshBuilder();
            foreach (float side in place.X == 0 ? (ReadOnlySpan<float>)[1] : [-1, 1])
                body.Add(new MeshBuilder().Sphere(default, 1, 1).Deform(at => at * reach), (place * new Vector3(side, 1, 1)) - Skeleton.PlaceOf(Skeleton.Head));
            var part = context.CreateObject($"{i}#{name}", face);
            part.Layer = context.FindLayer("Face");
            context.AddCollider(part, body, name);
        }

        return face;
    }
}
