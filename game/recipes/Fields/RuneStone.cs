using Engine.Graphics;
using Engine.Physics;
using Engine.Rendering;

namespace Recipes.Fields;

/// <summary>A standing stone with carved lines, through which a light runs now and then.</summary>
public sealed class RuneStone : Recipe<GameObject>
{
    public float Height = 2.1f;
    public int Seed = 1;
    public Color Stone = new(0.5f, 0.5f, 0.53f);
    public Material? Surface;
    public Material? Runes;

    protected override GameObject Build(RecipeContext context)
    {
        var stone = context.CreateObject(nameof(RuneStone));
        context.AddMesh(stone, BuildStone(), Surface);
        var body = stone.AddComponent<CapsuleCollider>();
        (body.Center, body.Height, body.Radius) = (new Vector3(0, Height / 2, 0), Height, 0.45f);

        var lines = context.CreateObject("Runes", stone, new Vector3(0, Height * 0.14f, 0.245f));
        var (side, top) = (0.26f, Height * 0.66f);
        var face = new Mesh { Name = "Runes", Vertices = [new(side, 0, 0), new(side, top, 0), new(-side, top, 0), new(-side, 0, 0)], Uvs = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)] };
        face.SetTriangles([0, 1, 2, 0, 2, 3]);
        context.AddMesh(lines, face, Runes, ShadowCasting.Off);
        context.AddComponent(lines, "FlowTime", ("ySpeed", 0.4f), ("SpaceTime", 1f));
        return stone;
    }

    private Mesh BuildStone()
    {
        var dice = new SeededRandom(Seed);
        var noise = new Noise(Seed);
        var stone = new MeshBuilder { Crease = 20, Color = Stone };
        stone.Extrude([new(0.1f, -0.3f), new(0.42f, -0.12f), new(0.36f, 0.24f), new(-0.36f, 0.24f), new(-0.4f, -0.2f)], new(0, -0.4f, 0), Height + 0.4f);
        // The front stays flat for the runes.
        stone.Deform(point => new Vector3(point.X * (1.05f - (point.Y / Height * 0.2f)), point.Y + (point.Y > 1 ? point.X * 0.35f : 0), point.Z < 0.2f ? point.Z + (noise.Fractal(point * 2, 2) * 0.12f) : point.Z));
        stone.PaintFaces((_, _, color) => dice.Shade(color, 0.05f));
        stone.Paint((place, facing, color) => Color.Lerp(color, new Color(0.4f, 0.48f, 0.24f), Math.Clamp((facing.Y * 0.8f) + (0.3f - place.Y), 0, 0.7f)));
        return stone.Occlude(reach: 1, strength: 0.5f).ToMesh(nameof(RuneStone));
    }
}
