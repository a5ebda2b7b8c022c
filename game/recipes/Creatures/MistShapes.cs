namespace Recipes.Creatures;

/// <summary>Colours and shapes that the creatures of mist share: shards with a colour gradient, and the glowing eyes of their masks.</summary>
internal static class MistShapes
{
    public static readonly Color Dark = new(0.17f, 0.17f, 0.33f), Dusk = new(0.33f, 0.31f, 0.56f), Pale = new(0.66f, 0.74f, 0.93f), Mask = new(0.8f, 0.8f, 0.82f), Eyes = new(0.42f, 0.95f, 0.9f);

    /// <summary>Adds a flat blade that ends in a point, with a colour gradient from its root to its tip.</summary>
    /// <param name="side">The direction of its width.</param>
    /// <param name="bow">An additional displacement of the tip, which bends the blade.</param>
    public static MeshBuilder Shard(this MeshBuilder builder, Vector3 root, Vector3 tip, float width, Vector3 side, Color from, Color to, Vector3 bow = default)
    {
        var along = tip - root;
        side = Vector3.Normalize(side - (along * (Vector3.Dot(side, along) / along.LengthSquared())));
        var across = Vector3.Cross(side, Vector3.Normalize(along));
        var (x, z) = (side * (width / 2), across * (width * 0.17f));
        return builder.Add(new MeshBuilder { Crease = 12 }
            .Revolve([new(0.45f, 0), new(1, 0.38f), new(0.62f, 0.72f), new(0, 1)], sides: 4)
            .Paint((place, _, _) => Color.Lerp(from, to, place.Y))
            .Deform(place => root + (x * place.X) + (along * place.Y) + (z * place.Z) + (bow * (place.Y * place.Y))));
    }

    /// <summary>Adds a glowing eye to a mask.</summary>
    /// <param name="size">Half of its width, in metres.</param>
    /// <param name="slant">The rotation about z in degrees.</param>
    public static MeshBuilder Eye(this MeshBuilder builder, Vector3 place, float size, float slant) => builder.Add(
        new MeshBuilder { Color = Eyes, Glow = 0.8f, Crease = 0 }.Sphere(default, 1, 0).Deform(point => point * new Vector3(size, size * 0.42f, size * 0.4f)),
        Matrix4x4.CreateFromQuaternion(Mathx.Euler(0, 0, slant)) * Matrix4x4.CreateTranslation(place));

    /// <summary>Whether a position on a mask is in the hollow around an eye. The hollow is an oval that rises outwards.</summary>
    /// <param name="place">The position, on either half of the mask.</param>
    /// <param name="eye">The position of the right eye.</param>
    /// <param name="size">Half of the oval's width, in metres.</param>
    public static bool IsHollow(Vector3 place, Vector3 eye, float size)
    {
        var off = (place with { X = MathF.Abs(place.X) }) - eye;
        float along = off.X + (off.Z * -0.4f), up = off.Y - (along * 0.6f);
        return (along * along) + (up * up * 3.2f) < size * size && MathF.Abs(off.Z) < size * 1.5f;
    }
}
