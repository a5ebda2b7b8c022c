using Engine.Graphics;

namespace Recipes.Smithy;

/// <summary>A small lantern to throw or to wear at a belt, with its centre at the origin.</summary>
public sealed class HandLantern : Recipe<Mesh>
{
    public Color Iron = new(0.25f, 0.24f, 0.27f);
    public Color Flame = new(1, 0.72f, 0.36f);

    protected override Mesh Build(RecipeContext context) => new MeshBuilder { Crease = 20, Color = Iron }
        .Revolve([new(0.13f, 0.11f), new(0.03f, 0.21f), new(0, 0.22f)], sides: 6)
        .Box(new Vector3(0, -0.14f, 0), new Vector3(0.2f, 0.05f, 0.2f))
        .Add(new MeshBuilder { Crease = 20, Color = Flame, Glow = 0.7f }.Revolve([new(0.08f, -0.12f), new(0.1f, 0.11f)], sides: 6))
        .ToMesh(nameof(HandLantern));
}
