using Engine.Graphics;

namespace Recipes.Buildings;

/// <summary>A lantern on a bent post, lit day and night.</summary>
public sealed class Lantern : Recipe<Mesh>
{
    public float Height = 2.6f;
    public Color Wood = new(0.42f, 0.31f, 0.22f);
    public Color Iron = new(0.25f, 0.24f, 0.27f);
    public Color Flame = new(1, 0.72f, 0.36f, 0.45f);

    protected override Mesh Build(RecipeContext context)
    {
        var lantern = new MeshBuilder { Crease = 20, Color = Wood };
        lantern.Sweep([new(0, -0.4f, 0), new(0, Height * 0.7f, 0), new(0.08f, Height * 0.93f, 0), new(0.34f, Height, 0), new(0.58f, Height - 0.04f, 0)], [0.1f, 0.075f, 0.065f, 0.055f, 0.04f], sides: 6);
        lantern.Beam(new(0, Height * 0.66f, 0), new(0.36f, Height - 0.03f, 0), 0.06f, 0.06f);
        var lamp = new Vector3(0.5f, Height - 0.5f, 0);
        lantern.Color = Iron;
        lantern.Beam(lamp + new Vector3(0, 0.2f, 0), lamp + new Vector3(0, 0.46f, 0), 0.025f, 0.025f);
        lantern.Revolve([new(0.17f, 0.14f), new(0.04f, 0.26f), new(0, 0.27f)], lamp, sides: 6).Box(lamp - new Vector3(0, 0.17f, 0), new Vector3(0.22f, 0.05f, 0.22f));
        lantern.Occlude(reach: 0.5f, strength: 0.4f, rays: 20);
        return lantern.Add(new MeshBuilder { Crease = 20, Color = Flame }.Revolve([new(0.1f, -0.15f), new(0.13f, 0.14f)], lamp, sides: 6)).ToMesh(nameof(Lantern));
    }
}
