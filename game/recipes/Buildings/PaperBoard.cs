using Engine.Graphics;

namespace Recipes.Buildings;

/// <summary>A notice board: a framed sheet of paper between two posts, under a small roof. Both sides are alike and face +z and -z.</summary>
public sealed class PaperBoard : Recipe<Mesh>
{
    public Vector2 Paper = new(1.2f, 1);

    /// <summary>Height of the centre of the paper above the ground, in metres.</summary>
    public float Height = 1.35f;
    public Color Wood = new(0.45f, 0.33f, 0.23f);
    public Color Sheet = new(0.93f, 0.87f, 0.74f);

    protected override Mesh Build(RecipeContext context)
    {
        float side = (Paper.X / 2) + 0.06f, top = Height + (Paper.Y / 2) + 0.05f, bottom = Height - (Paper.Y / 2) - 0.05f;
        var board = new MeshBuilder { Crease = 20, Color = Wood };
        foreach (float x in (ReadOnlySpan<float>)[-side, side]) board.Beam(new(x, -0.3f, 0), new(x, top + 0.12f, 0), 0.09f, 0.09f);
        board.Beam(new(-side, top, 0), new(side, top, 0), 0.07f, 0.07f).Beam(new(-side, bottom, 0), new(side, bottom, 0), 0.07f, 0.07f);
        board.Color = Wood * 0.8f;
        foreach (float lean in (ReadOnlySpan<float>)[-1, 1])
            board.Beam(new(-side - 0.16f, top + 0.17f, lean * 0.08f), new(side + 0.16f, top + 0.17f, lean * 0.08f), 0.2f, 0.04f);
        board.Color = Sheet;
        board.Box(new Vector3(0, Height, 0), new Vector3(Paper.X, Paper.Y, 0.02f));
        return board.Occlude(reach: 0.4f, strength: 0.35f, rays: 20).ToMesh(nameof(PaperBoard));
    }
}
