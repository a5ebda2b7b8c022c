using Engine.Graphics;

namespace Recipes.Countryside;

/// <summary>Clover around the camera: one plant for each square metre, which the shader shows only on meadows.</summary>
/// <remarks>
/// All plants are built at the origin. The shader moves each one to its square metre, whose offset from the camera's is in the texture
/// coordinates.
/// </remarks>
public sealed class Undergrowth : Recipe<Mesh>
{
    /// <summary>Radius of the area around the camera that is covered with plants, in metres.</summary>
    public int Reach = 15;

    public float Size = 0.09f;
    public int Seed = 1;
    public Color Leaves = new(0.5f, 0.63f, 0.27f);
    public Color Blossoms = new(0.93f, 0.88f, 0.86f);

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var places = new List<Vector3>();
        var colors = new List<Color32>();
        var squares = new List<Vector2>();
        var corners = new List<int>();
        for (int x = -Reach; x <= Reach; x++)
        {
            for (int z = -Reach; z <= Reach; z++)
            {
                if ((x * x) + (z * z) > Reach * Reach) continue;
                AddPlant(dice, places, colors, corners, isFar: (x * x) + (z * z) > Reach * Reach / 4);
                while (squares.Count < places.Count) squares.Add(new Vector2(x, z));
            }
        }

        // The bounds include all heights of the map, since the shader moves the plants to the ground.
        var mesh = new Mesh { Vertices = [.. places], Colors = [.. colors], Uvs = [.. squares] };
        mesh.SetTriangles([.. corners]);
        mesh.Bounds = new Bounds(default, new Vector3((2 * Reach) + 2, 200, (2 * Reach) + 2));
        return mesh;
    }

    /// <summary>Adds some leaves close to the ground, now and then with a blossom.</summary>
    /// <param name="isFar">Whether the plant is far from the camera. Then it has no blossom, and fewer leaves with half the area.</param>
    private void AddPlant(SeededRandom dice, List<Vector3> places, List<Color32> colors, List<int> corners, bool isFar)
    {
        int leaves = isFar ? dice.Between(3, 5) : dice.Between(5, 8);
        for (int i = 0; i < leaves; i++)
        {
            var (sin, cos) = MathF.SinCos((i + dice.Between(-0.3f, 0.3f)) * MathF.Tau / leaves);
            float length = Size * dice.Between(0.8f, 2.2f);
            var middle = new Vector3(cos * length, Size * dice.Between(0.3f, 0.9f), sin * length);
            var (along, across) = (new Vector3(cos, 0.25f, sin) * Size * 0.7f, new Vector3(-sin, 0, cos) * Size * 0.55f);
            var color = dice.Shade(Leaves, 0.16f);
            int first = places.Count;
            Add(middle - along, color * 0.8f);
            Add(middle + across, color);
            Add(middle - across, color);
            Add(middle + along, color * 1.15f);
            corners.AddRange([first, first + 1, first + 2]);
            if (!isFar) corners.AddRange([first + 3, first + 2, first + 1]);
        }

        if (dice.Between(0f, 1) > 0.3f || isFar) return;
        var head = new Vector3(dice.Between(-Size, Size), Size * 1.9f, dice.Between(-Size, Size));
        for (int i = 0; i < 3; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 3);
            corners.AddRange([places.Count, places.Count + 1, places.Count + 2]);
            Add(head + new Vector3(0, Size * 0.35f, 0), Blossoms);
            Add(head + (new Vector3(cos, -0.2f, sin) * Size * 0.34f), Blossoms * 0.85f);
            (sin, cos) = MathF.SinCos((i + 1) * MathF.Tau / 3);
            Add(head + (new Vector3(cos, -0.2f, sin) * Size * 0.34f), Blossoms * 0.85f);
        }

        void Add(Vector3 place, Color color)
        {
            places.Add(place);
            colors.Add((Color32)color.WithAlpha(1));
        }
    }
}
