using Engine.Graphics;

namespace Recipes.Countryside;

/// <summary>Collects grass and flowers for a mesh, and for its lower level of detail: about half as many blades and petals, but wider.</summary>
/// <remarks>They are lit like the ground below: the texture coordinates hold its slope. Vertex alpha is the stiffness in the wind.</remarks>
/// <param name="middle">The origin of the meshes, in map coordinates like all positions.</param>
internal sealed class Plants(Vector3 middle, SeededRandom dice)
{
    private static readonly Color dryTips = new(0.9f, 0.86f, 0.5f);

    private readonly Leaves near = new();
    private readonly Leaves far = new();

    /// <summary>The slope of the ground for the next plants: x and z of its normal.</summary>
    public Vector2 Slope { get; set; }

    /// <summary>Adds a tuft: a few blades from one root, with pale tips.</summary>
    public void AddTuft(Vector3 foot, Color color, float height)
    {
        int blades = dice.Between(5, 7);
        float turn = dice.Between(0, MathF.Tau);
        var (low, high) = ((color * 0.78f).WithAlpha(1), Color.Lerp(color, dryTips, dice.Between(0.04f, 0.2f)).WithAlpha(0.2f));
        for (int i = 0; i < blades; i++)
        {
            var (sin, cos) = MathF.SinCos(turn + (i * MathF.Tau / blades) + dice.Between(-0.4f, 0.4f));
            var out_ = new Vector3(cos, 0, sin);
            var across = new Vector3(-sin, 0, cos) * height * 0.11f;
            var tip = foot + (out_ * height * dice.Between(0.4f, 0.95f)) + new Vector3(0, height * dice.Between(0.7f, 1.2f), 0);
            Add(near, foot - across, tip, foot + across, low, high, low);
            if (i % 2 == 0) Add(far, foot - (across * 1.8f), tip, foot + (across * 1.8f), low, high, low);
        }
    }

    public void AddFlower(Vector3 foot, Color green, Color petals, float height, float scale)
    {
        var head = foot + new Vector3(dice.Between(-0.15f, 0.15f), height * dice.Between(0.8f, 1.25f), dice.Between(-0.15f, 0.15f));
        // Two leaves at a stem that is thick enough to be visible from a few metres away.
        var (dark, bright) = (green.WithAlpha(1), green.WithAlpha(0.3f));
        foreach (var leaves in (ReadOnlySpan<Leaves>)[near, far]) Add(leaves, foot - new Vector3(0.028f, 0, 0), head, foot + new Vector3(0.028f, 0, 0), dark, bright, dark);
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            var clasp = Vector3.Lerp(foot, head, dice.Between(0.15f, 0.4f));
            var tip = clasp + new Vector3(0.11f * side, height * 0.35f, dice.Between(-0.08f, 0.08f));
            Add(near, clasp - new Vector3(0, 0.03f, 0), tip, clasp + new Vector3(0, 0.045f, 0), dark, bright, dark);
        }

        float size = dice.Between(0.06f, 0.09f) * scale, turn = dice.Between(0, MathF.Tau);
        var (light, heart) = (dice.Shade(petals, 0.1f).WithAlpha(0.3f), (petals * 0.7f).WithAlpha(0.3f));
        for (int i = 0; i < 5; i++)
        {
            Vector3 At(float step)
            {
                var (sin, cos) = MathF.SinCos(turn + ((i + step) * MathF.Tau / 5));
                return head + new Vector3(cos * size, size * 0.45f, sin * size);
            }

            Add(near, head, At(0), At(0.78f), heart, light, light);
            if (i % 2 == 0) Add(far, head, At(0), At(1.2f), heart, light, light);
        }
    }

    /// <summary>Creates the mesh of the collected plants and its lower level of detail. Returns null when there are no plants.</summary>
    public (Mesh Near, Mesh Far)? ToMeshes() => near.Places.Count == 0 ? null : (near.ToMesh(), far.ToMesh());

    private void Add(Leaves leaves, Vector3 a, Vector3 b, Vector3 c, Color atA, Color atB, Color atC)
    {
        leaves.Slopes.AddRange([Slope, Slope, Slope]);
        leaves.Places.AddRange([a - middle, b - middle, c - middle]);
        leaves.Colors.AddRange([(Color32)atA, (Color32)atB, (Color32)atC]);
    }

    private sealed class Leaves
    {
        public List<Vector3> Places { get; } = [];

        public List<Color32> Colors { get; } = [];

        public List<Vector2> Slopes { get; } = [];

        public Mesh ToMesh()
        {
            var mesh = new Mesh { Name = "Grass", Vertices = [.. Places], Colors = [.. Colors], Uvs = [.. Slopes] };
            mesh.SetTriangles([.. Enumerable.Range(0, Places.Count)]);
            return mesh;
        }
    }
}
