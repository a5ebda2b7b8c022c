using Engine.Graphics;

namespace Recipes.Fields;

/// <summary>Arching leaves from one root: ferns in the woods, herbs on a meadow. For the grass material, which shows both sides.</summary>
public sealed class Fern : Recipe<Mesh>
{
    public int Fronds = 7;
    public float Length = 0.6f;
    public float Width = 0.15f;

    /// <summary>Steepness of the leaves: 0 for flat on the ground, 1 for steep.</summary>
    public float Rise = 0.8f;
    public int Seed = 1;
    public Color Leaves = new(0.36f, 0.5f, 0.2f);

    /// <summary>Colour of a blossom on a stalk above the leaves; clear for none.</summary>
    public Color Blossom = Color.Clear;

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var places = new List<Vector3>();
        var colors = new List<Color32>();
        for (int i = 0; i < Fronds; i++)
        {
            var (sin, cos) = MathF.SinCos((i + dice.Between(-0.25f, 0.25f)) * MathF.Tau / Fronds);
            float length = Length * dice.Between(0.75f, 1.2f);
            var (out_, across) = (new Vector3(cos, 0, sin) * length, new Vector3(-sin, 0, cos) * Width * 0.5f);
            var bend = (out_ * 0.5f) + new Vector3(0, length * Rise * 0.7f, 0);
            var tip = out_ + new Vector3(0, length * Rise * dice.Between(0.35f, 0.6f), 0);
            var color = dice.Shade(Leaves, 0.16f);
            Add(default, color * 0.6f, 1);
            Add(bend - across, color, 0.7f);
            Add(bend + across, color, 0.7f);
            Add(bend - across, color, 0.7f);
            Add(tip, color * 1.2f, 0.35f);
            Add(bend + across, color, 0.7f);
        }

        if (Blossom.A > 0) AddBlossom(dice, Add);
        var mesh = new Mesh { Name = nameof(Fern), Vertices = [.. places], Colors = [.. colors], Uvs = new Vector2[places.Count] };
        mesh.SetTriangles([.. Enumerable.Range(0, places.Count)]);
        return mesh;

        void Add(Vector3 place, Color color, float firmness)
        {
            places.Add(place);
            colors.Add((Color32)color.WithAlpha(firmness));
        }
    }

    private void AddBlossom(SeededRandom dice, Action<Vector3, Color, float> add)
    {
        var head = new Vector3(dice.Between(-0.1f, 0.1f), 1.1f, dice.Between(-0.1f, 0.1f)) * Length;
        add(new Vector3(-0.025f, 0, 0), Leaves * 0.8f, 1);
        add(head, Leaves, 0.3f);
        add(new Vector3(0.025f, 0, 0), Leaves * 0.8f, 1);
        for (int i = 0; i < 3; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 3);
            add(head + new Vector3(0, Length * 0.2f, 0), Blossom, 0.3f);
            add(head + (new Vector3(cos, 0, sin) * Length * 0.1f), Blossom * 0.8f, 0.3f);
            (sin, cos) = MathF.SinCos((i + 1) * MathF.Tau / 3);
            add(head + (new Vector3(cos, 0, sin) * Length * 0.1f), Blossom * 0.8f, 0.3f);
        }
    }
}
