/*
 * Gathers loose triangles of grass and flowers and turns them into one mesh. The caller sets Slope
 * before it adds plants, since AddTuft and AddFlower store its current value with every corner
 * through Add. ToMesh puts the collected lists together at the end.
 */
using Engine.Graphics;
using Packer.Shapes;

namespace Packer.Landscape;

/// <summary>Collects blades and petals. They are lit like the ground below, whose slope is all they know. Alpha says how firmly they hold in the wind.</summary>
internal sealed class Plants(Vector3 middle, Dice dice)
{
    private static readonly Color dryTips = new(0.9f, 0.86f, 0.5f);

    /// <summary>
    /// The three lists run in step, one entry per corner, and Add extends them together.
    /// </summary>
    private readonly List<Vector3> places = [];
    private readonly List<Color32> colors = [];
    private readonly List<Vector2> slopes = [];

    /// <summary>How the ground leans where the next plants grow: x and z of its direction.</summary>
    public Vector2 Slope { get; set; }

    /// <summary>A few blades that spread from one root, pale at their tips.</summary>
    public void AddTuft(Vector3 foot, Color color, float height)
    {
        int blades = dice.Between(5, 7);
        float turn = dice.Between(0, MathF.Tau);
        // Alpha is set last, so that darkening and mixing can't change it: 1 at the root, 0.2 at
        // the tip.
        var (low, high) = ((color * 0.78f).WithAlpha(1), Color.Lerp(color, dryTips, dice.Between(0.04f, 0.2f)).WithAlpha(0.2f));
        for (int i = 0; i < blades; i++)
        {
            // Even seven blades are 0.9 apart, so shifts of up to 0.4 don't make neighbours swap
            // places.
            var (sin, cos) = MathF.SinCos(turn + (i * MathF.Tau / blades) + dice.Between(-0.4f, 0.4f));
            var out_ = new Vector3(cos, 0, sin);
            var across = new Vector3(-sin, 0, cos) * height * 0.11f;
            var tip = foot + (out_ * height * dice.Between(0.4f, 0.95f)) + new Vector3(0, height * dice.Between(0.7f, 1.2f), 0);
            Add(foot - across, tip, foot + across, low, high, low);
        }
    }

    public void AddFlower(Vector3 foot, Color green, Color petals, float height)
    {
        var head = foot + new Vector3(dice.Between(-0.15f, 0.15f), height * dice.Between(0.8f, 1.25f), dice.Between(-0.15f, 0.15f));
        Add(foot - new Vector3(0.015f, 0, 0), head, foot + new Vector3(0.015f, 0, 0), green.WithAlpha(1), green.WithAlpha(0.3f), green.WithAlpha(1));
        float size = dice.Between(0.06f, 0.09f), turn = dice.Between(0, MathF.Tau);
        // The petals have the alpha of the stem's top, 0.3, so that they move along with it.
        var (light, dark) = (dice.Shade(petals, 0.1f).WithAlpha(0.3f), (petals * 0.7f).WithAlpha(0.3f));
        for (int i = 0; i < 5; i++)
        {
            // A petal spans 0.78 of its 72 degrees, about 56, which leaves a gap of 16. Its rim
            // lies above the head, so the flower forms a cup.
            Vector3 At(float step)
            {
                var (sin, cos) = MathF.SinCos(turn + ((i + step) * MathF.Tau / 5));
                return head + new Vector3(cos * size, size * 0.45f, sin * size);
            }

            Add(head, At(0), At(0.78f), dark, light, light);
        }
    }

    public Mesh? ToMesh()
    {
        if (places.Count == 0) return null;
        var mesh = new Mesh { Name = "Grass", Vertices = [.. places], Colors = [.. colors], Uvs = [.. slopes] };
        // Corners aren't shared: each three in a row form a triangle.
        mesh.SetTriangles([.. Enumerable.Range(0, places.Count)]);
        return mesh;
    }

    private void Add(Vector3 a, Vector3 b, Vector3 c, Color atA, Color atB, Color atC)
    {
        slopes.AddRange([Slope, Slope, Slope]);
        // Places are relative to the middle, so the mesh has to be put there.
        places.AddRange([a - middle, b - middle, c - middle]);
        colors.AddRange([(Color32)atA, (Color32)atB, (Color32)atC]);
    }
}
