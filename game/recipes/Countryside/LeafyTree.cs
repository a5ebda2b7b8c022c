using Engine.Graphics;

namespace Recipes.Countryside;

/// <summary>A broad-leaved tree, from birch to oak: a trunk that forks, with clumps of leaves at the ends of its branches.</summary>
/// <remarks>Vertex alpha is the stiffness in the wind: 1 for wood, less for leaves.</remarks>
public sealed class LeafyTree : Recipe<Mesh>
{
    public float Height = 8;

    /// <summary>Height at which the leaves begin, as a fraction of the tree's height.</summary>
    public float Clear = 0.35f;

    /// <summary>Width of the crown, as a fraction of the tree's height.</summary>
    public float Width = 0.5f;

    /// <summary>Diameter of the trunk above its roots, in metres.</summary>
    public float Trunk = 0.4f;

    public int Clumps = 7;

    /// <summary>Average number of leaf rosettes of a clump. Those inside another clump are left out.</summary>
    public int Rosettes = 16;

    /// <summary>Average length of the leaves of a rosette, in metres.</summary>
    public float Leaf = 0.6f;

    /// <summary>Size of the dark core of each clump, relative to the clump. Around a small core, the sky is visible between single leaves.</summary>
    public float Core = 0.66f;

    /// <summary>Whether to create the simpler mesh for a lower level of detail (LOD) or for the shadow.</summary>
    public bool IsSimple;

    public int Seed = 1;
    public Color Leaves = new(0.47f, 0.58f, 0.24f);
    public Color SunnyLeaves = new(0.74f, 0.72f, 0.32f);
    public Color Bark = new(0.42f, 0.32f, 0.24f);

    /// <summary>Whether the bark has dark marks, as that of birches.</summary>
    public bool IsMarked;

    private readonly record struct Clump(Vector3 Center, Vector3 Size);

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var clumps = PlaceClumps(dice);
        var tree = BuildWood(clumps, dice);
        tree.Add(BuildLeaves(clumps, dice));
        tree.Occlude(reach: Height * 0.3f, strength: 0.72f, rays: 40);
        float bottom = Height * Clear;
        tree.Paint((place, facing, color) => color.A < 1
            ? Color.Lerp(color, SunnyLeaves, Math.Clamp(((place.Y - bottom) / (Height - bottom) * 0.55f) + (facing.Y * 0.25f) - 0.12f, 0, 0.75f))
            : color);
        var mesh = tree.ToMesh();
        int triangles = tree.TriangleCount;
        if (!IsSimple) Simplifier.AddLods(mesh, triangles / 2, triangles / 3);
        return mesh;
    }

    /// <summary>Returns the positions and sizes of the clumps. The first one is the top; the others surround the trunk below it.</summary>
    private Clump[] PlaceClumps(SeededRandom dice)
    {
        var clumps = new Clump[Clumps];
        float bottom = Height * Clear, room = Height - bottom, reach = Height * Width / 2;
        for (int i = 0; i < Clumps; i++)
        {
            float level = i == 0 ? 0.8f : Mathx.Lerp(0.2f, 0.72f, (i - 1) / MathF.Max(1, Clumps - 2f)) + dice.Between(-0.05f, 0.05f);
            float round = MathF.Sqrt(MathF.Max(0.1f, 1 - MathF.Pow((level - 0.42f) / 0.62f, 2)));
            var (sin, cos) = MathF.SinCos((i * 2.4f) + dice.Between(-0.3f, 0.3f));
            float out_ = i == 0 ? 0.1f : reach * round * dice.Between(0.42f, 0.66f);
            float size = reach * dice.Between(0.5f, 0.68f) * (0.6f + (0.4f * round));
            clumps[i] = new Clump(new Vector3(cos * out_, bottom + (room * level), sin * out_), new Vector3(size, size * dice.Between(0.62f, 0.8f), size));
        }

        return clumps;
    }

    private MeshBuilder BuildWood(Clump[] clumps, SeededRandom dice)
    {
        var wood = new MeshBuilder { Color = Bark, Crease = 60 };
        var lean = new Vector3(dice.Between(-0.05f, 0.05f), 0, dice.Between(-0.05f, 0.05f)) * Height;
        Vector3 Along(float share) => new Vector3(0, Height * share, 0) + (lean * MathF.Sin(share * 3));

        float radius = Trunk / 2;
        if (IsSimple) return wood.Sweep([Along(-0.04f), Along(Clear), Along(0.7f)], [radius, radius * 0.7f, 0], sides: 4);

        wood.Sweep([Along(-0.04f), Along(0.03f), .. SampleBark(Along), Along(0.82f)], [radius * 1.7f, radius, .. SampleBark(share => radius * Mathx.Lerp(0.95f, 0.66f, share / Clear)), radius * 0.2f], sides: 6);
        foreach (var clump in clumps.Skip(1))
        {
            var fork = Along(Mathx.Lerp(Clear * 0.75f, clump.Center.Y / Height, 0.45f));
            var middle = Vector3.Lerp(fork, clump.Center, 0.55f) - new Vector3(0, clump.Size.Y * 0.2f, 0);
            wood.Sweep([fork, middle, clump.Center], [radius * 0.42f, radius * 0.3f, radius * 0.12f], sides: 4);
        }

        if (IsMarked) wood.PaintFaces((_, _, color) => dice.Between(0f, 1) < 0.13f ? new Color(0.3f, 0.28f, 0.28f) : dice.Shade(color, 0.05f));
        return wood;
    }

    /// <summary>Returns the value of a function for each ring of vertices on the trunk, from above its foot up to the leaves.</summary>
    /// <param name="at">Receives the height of a ring, as a fraction of the tree's height.</param>
    private T[] SampleBark<T>(Func<float, T> at)
    {
        // Marked bark needs more rings, since its marks are small.
        int rings = IsMarked ? 16 : 3;
        return [.. Enumerable.Range(1, rings).Select(ring => at(Clear * ring / rings))];
    }

    /// <summary>Builds the leaves of all clumps: each is a dark core under rosettes of leaves that overlap like shingles.</summary>
    private MeshBuilder BuildLeaves(Clump[] clumps, SeededRandom dice)
    {
        var leaves = new MeshBuilder();
        var noise = new Noise(Seed);
        float core = IsSimple ? 1 : Core, lowest = -0.55f - (0.9f * (1 - core));
        foreach (var clump in clumps)
        {
            var shade = dice.Shade(Leaves, 0.1f);
            leaves.Add(new MeshBuilder { Color = shade * 0.82f, Alpha = 0.7f, Crease = 12 }.Sphere(default, 1, detail: clump.Size.X > 1.8f && !IsSimple ? 1 : 0)
                .PaintFaces((_, _, color) => dice.Shade(color, 0.12f))
                .Deform(point => clump.Center + (point * clump.Size * core * (1 + (noise.At((point * 2.3f) + clump.Center) * 0.22f)) * (point.Y < 0 ? new Vector3(0.74f, 0.5f, 0.74f) : new Vector3(0.76f)))));
            int count = (int)MathF.Ceiling(Rosettes * clump.Size.X * clump.Size.X / clumps.Average(static other => other.Size.X * other.Size.X));
            for (int i = 0; i < count; i++)
            {
                var out_ = DirectionOf(i, count, dice);
                var foot = clump.Center + (out_ * clump.Size * dice.Between(0.76f, 0.94f));
                if (out_.Y > lowest && !Array.Exists(clumps, other => other != clump && IsInside(foot, other))) AddRosette(leaves, foot, out_, shade, dice);
            }
        }

        return leaves;
    }

    private static bool IsInside(Vector3 place, Clump clump) => ((place - clump.Center) / clump.Size).LengthSquared() < 0.7f;

    /// <summary>Returns one of a number of directions that are spread evenly over a sphere, with small random deviations.</summary>
    private static Vector3 DirectionOf(int index, int count, SeededRandom dice)
    {
        float height = 1 - (((2 * index) + 1f) / count), side = MathF.Sqrt(1 - (height * height));
        var (sin, cos) = MathF.SinCos((index * 2.4f) + dice.Between(-0.35f, 0.35f));
        return new Vector3(cos * side, height, sin * side);
    }

    /// <summary>Adds a rosette: a star of four to six leaves around a point, with hanging tips.</summary>
    /// <param name="out_">The direction away from the centre of the clump.</param>
    private void AddRosette(MeshBuilder leaves, Vector3 foot, Vector3 out_, Color color, SeededRandom dice)
    {
        int tips = dice.Between(4, 6);
        float size = Leaf * dice.Between(0.75f, 1.25f);
        var facing = Vector3.Normalize(out_ + new Vector3(0, 0.45f, 0));
        var right = Vector3.Normalize(Vector3.Cross(facing, dice.Direction()));
        var ahead = Vector3.Cross(right, facing);
        float turn = dice.Between(0, MathF.Tau);
        Vector3 At(float step, float reach, float drop)
        {
            var (sin, cos) = MathF.SinCos(turn + (step * MathF.Tau / tips));
            return foot + (((right * cos) + (ahead * sin)) * size * reach) - (facing * size * drop) - new Vector3(0, size * drop * 0.5f, 0);
        }

        var top = foot + (facing * size * 0.22f);
        (leaves.Alpha, leaves.Crease) = (0.4f, 50);
        for (int i = 0; i < tips; i++)
        {
            leaves.Color = dice.Shade(color, 0.08f);
            var (tip, before, behind) = (At(i, dice.Between(0.75f, 1.25f), dice.Between(0.25f, 0.5f)), At(i - 0.5f, 0.6f, 0.2f), At(i + 0.5f, 0.6f, 0.2f));
            leaves.Triangle(top, tip, before).Triangle(top, behind, tip);
        }
    }
}
