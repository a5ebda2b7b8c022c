using Engine.Graphics;

namespace Recipes.People;

/// <summary>What players can change of a face, and touch to say which part they mean.</summary>
internal static class Face
{
    /// <summary>The piece of space that the pictures of a face cover, seen from the front.</summary>
    private static readonly Vector2 corner = new(-0.1f, 1.48f), size = new(0.2f, 0.25f);

    /// <summary>An oval of the face; what is not in the middle is there on both sides.</summary>
    internal readonly record struct Part(string Name, Vector3 Place, Vector3 Reach);

    /// <summary>In the order of the numbers by which scripts and pictures know them, from 0.</summary>
    public static IReadOnlyList<Part> Parts { get; } =
    [
        new("brows", new(0.037f, 1.645f, 0.088f), new(0.026f, 0.013f, 0.02f)), new("eyes", new(0.036f, 1.612f, 0.088f), new(0.021f, 0.018f, 0.022f)),
        new("nose", new(0, 1.6f, 0.1f), new(0.016f, 0.034f, 0.034f)), new("cheeks", new(0.058f, 1.574f, 0.066f), new(0.026f, 0.024f, 0.026f)),
        new("mouth", new(0, 1.557f, 0.088f), new(0.03f, 0.013f, 0.02f)), new("chin", new(0, 1.522f, 0.072f), new(0.045f, 0.02f, 0.03f)),
    ];

    /// <summary>Where it goes when its shape is fully on. Names of shapes are those of the parts.</summary>
    private static readonly (string Name, float Reach, Vector3 Way)[] shapes =
        [("brows", 0.03f, new(0, 0.008f, 0.003f)), ("nose", 0.034f, new(0, -0.003f, 0.014f)), ("cheeks", 0.05f, new(0.014f, 0.002f, 0.004f)), ("chin", 0.055f, new(0, -0.013f, 0.007f))];

    /// <summary>Where a place of the face lies on its pictures. The back of the head lies below them.</summary>
    public static Vector2 Lay(Vector3 place) => ((new Vector2(place.X, place.Y) - corner) / size) - new Vector2(0, MathF.Max(0, -place.Z * 30));

    /// <summary>Which place of the face, seen from the front, a point of its pictures shows.</summary>
    public static Vector2 PlaceOf(float across, float up) => corner + (new Vector2(across, up) * size);

    /// <summary>Lets a finished head change its face, and carry pictures.</summary>
    public static void GiveShapes(Mesh head)
    {
        head.Uvs = head.GetUvs(1);
        head.SetUvs(1, []);
        foreach (var (name, reach, way) in shapes)
        {
            var part = Parts.First(part => part.Name == name);
            head.AddBlendShape(new BlendShape(name, [.. head.Vertices.ToArray().Select(place => way * new Vector3(MathF.Sign(place.X), 1, 1) * Nearness(place, part.Place, reach))], []));
        }
    }

    private static float Nearness(Vector3 place, Vector3 middle, float reach) =>
        Mathx.SmoothStep(1 - (Vector3.Distance(place with { X = MathF.Abs(place.X) }, middle) / reach));
}
