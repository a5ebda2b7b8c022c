using Engine.Graphics;

namespace Recipes.People;

/// <summary>The parts of a face that players can select and change in the character editor.</summary>
internal static class Face
{
    /// <summary>The area that the face textures cover, seen from the front: the corner with the lowest x and y, and the size, in metres.</summary>
    private static readonly Vector2 corner = new(-0.1f, 1.48f), size = new(0.2f, 0.25f);

    /// <summary>An ellipsoid around a part of the face, with its radii (Reach). Parts beside the middle are mirrored on the left.</summary>
    internal readonly record struct Part(string Name, Vector3 Place, Vector3 Reach);

    /// <summary>The parts, in the order of their indices in scripts and textures.</summary>
    public static IReadOnlyList<Part> Parts { get; } =
    [
        new("brows", new(0.047f, 1.653f, 0.092f), new(0.03f, 0.012f, 0.02f)), new("eyes", new(0.0435f, 1.6055f, 0.078f), new(0.023f, 0.018f, 0.022f)),
        new("nose", new(0, 1.588f, 0.104f), new(0.018f, 0.036f, 0.034f)), new("cheeks", new(0.062f, 1.566f, 0.072f), new(0.028f, 0.024f, 0.028f)),
        new("mouth", new(0, 1.536f, 0.094f), new(0.032f, 0.013f, 0.02f)), new("chin", new(0, 1.498f, 0.078f), new(0.045f, 0.019f, 0.03f)),
        new("forehead", new(0, 1.676f, 0.085f), new(0.042f, 0.014f, 0.025f)),
    ];

    /// <summary>The blend shapes, named after face parts: at full weight, vertices near Middle move by up to Way. Mirrored on the left.</summary>
    private static readonly (string Name, Vector3 Middle, float Reach, Vector3 Way)[] shapes =
    [
        ("brows", new(0.047f, 1.655f, 0.1f), 0.05f, new(0, 0.008f, 0.003f)), ("nose", new(0, 1.576f, 0.122f), 0.04f, new(0, -0.003f, 0.014f)),
        ("cheeks", new(0.07f, 1.56f, 0.06f), 0.06f, new(0.014f, 0.002f, 0.003f)), ("chin", new(0, 1.495f, 0.085f), 0.06f, new(0, -0.013f, 0.007f)),
    ];

    /// <summary>Returns the texture coordinates of a position on the head. On the back of the head, their y is negative.</summary>
    public static Vector2 ToTextureCoordinates(Vector3 place) => ((new Vector2(place.X, place.Y) - corner) / size) - new Vector2(0, MathF.Max(0, -place.Z * 30));

    /// <summary>Returns the x and y of the position on the face that has the given texture coordinates.</summary>
    public static Vector2 FromTextureCoordinates(float across, float up) => corner + (new Vector2(across, up) * size);

    /// <summary>Prepares a head for the character editor: moves texture coordinates from channel 1 to 0, and adds the blend shapes.</summary>
    public static void PrepareForEditor(Mesh head)
    {
        head.Uvs = head.GetUvs(1);
        head.SetUvs(1, []);
        foreach (var (name, middle, reach, way) in shapes)
            head.AddBlendShape(new BlendShape(name, [.. head.Vertices.ToArray().Select(place => way * new Vector3(MathF.Sign(place.X), 1, 1) * Nearness(place, middle, reach))], []));
    }

    public static float Nearness(Vector3 place, Vector3 middle, float reach) =>
        Mathx.SmoothStep(1 - (Vector3.Distance(place with { X = MathF.Abs(place.X) }, middle) / reach));
}
