using Engine.Graphics;

namespace Recipes.Buildings;

/// <summary>A post with boards that point along the ways, by their directions in degrees.</summary>
public sealed class Signpost : Recipe<Mesh>
{
    public float[] Ways = [0, 110, 250];
    public int Seed = 1;
    public Color Wood = new(0.58f, 0.45f, 0.32f);

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new Dice(Seed);
        var sign = new MeshBuilder { Crease = 20, Color = Wood * 0.8f };
        sign.Sweep([new(0, -0.4f, 0), new(0.03f, 2.35f, 0), new(0.03f, 2.45f, 0)], [0.1f, 0.08f, 0.02f], sides: 6);
        for (int i = 0; i < Ways.Length; i++)
        {
            sign.Color = dice.Shade(Wood, 0.1f);
            // An arrow lying flat, then set upright beside the post.
            var board = new MeshBuilder { Crease = 20, Color = sign.Color }.Extrude([new(-0.14f, -0.2f), new(0.14f, -0.2f), new(0.14f, 0.75f), new(0, 0.98f), new(-0.14f, 0.75f)], default, 0.05f);
            sign.Add(board, Matrix4x4.CreateFromQuaternion(Mathx.Euler(0, Ways[i], 90 + dice.Between(-4f, 4))) * Matrix4x4.CreateTranslation(0.03f, 2.1f - (i * 0.36f), 0));
        }

        return sign.Occlude(reach: 0.5f, strength: 0.45f, rays: 24).ToMesh(nameof(Signpost));
    }
}
