using Engine.Graphics;

namespace Recipes.Countryside;

/// <summary>A boulder with broken faces, sunk a little into the ground, with moss on its upper side.</summary>
public sealed class Rock : Recipe<Mesh>
{
    /// <summary>Approximate width in metres.</summary>
    public float Size = 1.6f;

    /// <summary>The height as a fraction of the width.</summary>
    public float Height = 0.7f;

    /// <summary>The number of random planes that cut flat faces into the boulder.</summary>
    public int Breaks = 14;

    /// <summary>The amount of moss: 0 for bare stone, 1 for a green cap.</summary>
    public float Moss = 0.5f;

    /// <summary>How often the triangles are subdivided: 2 is enough for most boulders.</summary>
    public int Detail = 2;

    public int Seed = 1;
    public Color Stone = new(0.55f, 0.53f, 0.5f);

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var noise = new Noise(Seed);
        var breaks = Enumerable.Range(0, Breaks).Select(_ => (Direction: dice.Direction(), Depth: dice.Between(0.55f, 0.86f))).ToArray();
        var rock = new MeshBuilder { Color = Stone, Crease = 16 }.Sphere(default, 1, Detail);
        rock.Deform(point =>
        {
            foreach (var (direction, depth) in breaks)
                if (Vector3.Dot(point, direction) is var out_ && out_ > depth) point -= direction * (out_ - depth);
            return point + (point * noise.Fractal(point * 1.7f, 3) * 0.1f);
        });
        rock.Deform(point => new Vector3(point.X, MathF.Max(point.Y + 0.55f, -0.45f) * Height, point.Z) * (Size / 2));
        rock.PaintFaces((_, _, color) => dice.Shade(color, 0.05f));
        rock.Paint((place, facing, color) =>
        {
            float moss = Math.Clamp(((facing.Y - 0.55f) * 2.2f) + (noise.Fractal(place * 3, 2) * 0.9f), 0, 1) * Moss;
            return Color.Lerp(color, new Color(0.4f, 0.48f, 0.24f), moss);
        });
        return Simplifier.AddTinyLod(rock.Occlude(reach: Size, strength: 0.7f).ToMesh());
    }
}
