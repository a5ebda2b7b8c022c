/*
 * Squashes a sphere of radius 0.2 to half extents of 0.23, 0.068 and 0.18, then hands the finished
 * mesh to Simplifier.
 */
using Engine.Graphics;

namespace Recipes.Skills;

/// <summary>A flat stone for skipping.</summary>
public sealed class FlatStone : Recipe<Mesh>
{
    public Color Stone = new(0.56f, 0.66f, 0.74f, 0.75f);

    protected override Mesh Build(RecipeContext context) => Simplifier.AddTinyLod(new MeshBuilder { Crease = 25, Color = Stone }
        .Sphere(default, 0.2f, 1)
        .Deform(static place => place * new Vector3(1.15f, 0.34f, 0.9f))
        .ToMesh(nameof(FlatStone)));
}
