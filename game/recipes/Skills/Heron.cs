using Engine.Graphics;

namespace Recipes.Skills;

/// <summary>A heron of light that flies along +z. Its wings are separate meshes with the shoulder at the origin, so that they can be animated.</summary>
public sealed class Heron : Recipe<Mesh>
{
    /// <summary>The part to build: -1 or 1 for the left or right wing, 0 for the body.</summary>
    public int Wing;
    public Color Feathers = new(0.92f, 0.97f, 1);
    public Color Tips = new(0.45f, 0.62f, 0.85f);
    public Color Beak = new(1, 0.72f, 0.3f);

    protected override Mesh Build(RecipeContext context) => (Wing == 0 ? BuildBody() : BuildWing()).ToMesh(nameof(Heron));

    private MeshBuilder BuildBody()
    {
        var body = new MeshBuilder { Crease = 40, Color = Feathers }
            .Sweep([new(0, 0.02f, -0.75f), new(0, 0, -0.35f), new(0, 0, 0.1f), new(0, 0.06f, 0.45f), new(0, 0.26f, 0.62f), new(0, 0.34f, 0.8f), new(0, 0.28f, 1.02f)],
                [0.02f, 0.15f, 0.2f, 0.1f, 0.06f, 0.055f, 0.075f], sides: 8);
        body.Color = Beak;
        body.Sweep([new(0, 0.28f, 1.04f), new(0, 0.2f, 1.5f)], [0.045f, 0.003f], sides: 5);
        body.Color = Tips;
        foreach (int side in (ReadOnlySpan<int>)[-1, 1]) body.Sweep([new(0.06f * side, -0.05f, -0.4f), new(0.05f * side, -0.06f, -1.3f)], [0.022f, 0.012f], sides: 4);
        // The plume behind the head.
        body.Sweep([new(0, 0.34f, 0.98f), new(0, 0.36f, 0.6f), new(0, 0.26f, 0.3f)], [0.03f, 0.02f, 0.002f], sides: 4);
        return body;
    }

    /// <summary>Builds a wing: long quills behind a bent arm, each a narrow leaf.</summary>
    private MeshBuilder BuildWing()
    {
        const int quills = 9;
        Vector3 elbow = new(0.62f * Wing, 0.1f, 0.16f), hand = new(1.15f * Wing, 0.06f, 0.05f);
        var wing = new MeshBuilder { Crease = 40, Color = Feathers }.Sweep([default, elbow, hand], [0.1f, 0.07f, 0.035f], sides: 6);
        for (int i = 0; i < quills; i++)
        {
            float along = (i + 0.5f) / quills;
            var root = along < 0.5f ? Vector3.Lerp(default, elbow, along * 2) : Vector3.Lerp(elbow, hand, (along * 2) - 1);
            float spread = along * along * 1.15f;
            var way = new Vector3(MathF.Sin(spread) * Wing, -0.05f, -MathF.Cos(spread)) * (0.5f + (0.42f * along));
            Vector3 across = new Vector3(way.Z, 0, -way.X) * 0.13f, middle = root + (way * 0.55f), tip = root + way;
            foreach (int face in (ReadOnlySpan<int>)[-1, 1])
            {
                wing.Triangle(root, middle + (across * face), middle - (across * face));
                wing.Triangle(middle - (across * face), middle + (across * face), tip);
            }
        }

        return wing.Paint((place, _, color) => Color.Lerp(color, Tips, Mathx.SmoothStep((-place.Z - 0.25f) * 1.6f)));
    }
}
