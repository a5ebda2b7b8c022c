using Engine.Graphics;

namespace Recipes.Skills;

/// <summary>A swallow that flies along +z, with a wingspan of 1: swept wings and a forked tail, for two-sided materials.</summary>
public sealed class Swallow : Recipe<Mesh>
{
    protected override Mesh Build(RecipeContext context)
    {
        var bird = new MeshBuilder { Crease = 180, Color = Color.White };
        Vector3 head = new(0, 0, 0.3f), back = new(0, 0.02f, -0.12f);
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            Vector3 At(float x, float y, float z) => new(x * side, y, z);
            Vector3 shoulder = At(0.06f, 0.02f, 0.14f), elbow = At(0.26f, 0.08f, 0.16f), tip = At(0.5f, 0.03f, -0.26f), pit = At(0.08f, 0.01f, -0.04f);
            bird.Triangle(head, shoulder, back).Triangle(shoulder, elbow, pit).Triangle(elbow, tip, pit).Triangle(back, At(0.13f, 0, -0.48f), At(0.01f, 0, -0.22f));
        }

        return bird.ToMesh(nameof(Swallow));
    }
}
