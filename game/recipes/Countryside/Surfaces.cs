using Engine.Graphics;

namespace Recipes.Countryside;

/// <summary>What the land is made of, as a picture from above in the colours that steps and swimmers know.</summary>
public sealed class Surfaces : Recipe<Texture2D>
{
    /// <summary>Where the lake is deeper, one swims.</summary>
    private const float Swimming = -0.4f;

    private static readonly Color32 grass = new(0, 255, 0), stone = new(255, 0, 0), sand = new(255, 235, 4), ocean = new(0, 0, 255), wood = new(255, 0, 255);

    /// <summary>The file that says how the land lies.</summary>
    public string Plan = "";

    /// <summary>The metres along each side, from the origin on.</summary>
    public float Size = 256;

    /// <summary>The points on each metre.</summary>
    public float Sharpness = 2;

    /// <summary>What leads over land and water, each from x, z to x, z.</summary>
    public Vector4[] Jetties = [];
    public Vector4[] Bridges = [];

    /// <summary>How wide it is.</summary>
    public float Width = 3;

    protected override Texture2D Build(RecipeContext context)
    {
        var ground = Ground.Of(context, Plan);
        int points = (int)(Size * Sharpness);
        var picture = new Texture2D(points, points, isData: true) { Name = nameof(Surfaces) };
        picture.SetPixels([.. Enumerable.Range(0, points * points).AsParallel().AsOrdered().Select(i => ColorAt(ground, new Vector2(i % points, i / points) / Sharpness))]);
        return picture;
    }

    private Color32 ColorAt(Ground ground, Vector2 at)
    {
        if (IsOn(Jetties, at)) return wood;
        if (IsOn(Bridges, at)) return stone;
        float height = ground.HeightAt(at);
        return ground.Paint.KindAt(new Vector3(at.X, height, at.Y), ground.NormalAt(at)) switch
        {
            GroundKind.Meadow => grass,
            GroundKind.Rock => stone,
            GroundKind.Water when height < Swimming => ocean,
            _ => sand,
        };
    }

    private bool IsOn(Vector4[] ways, Vector2 at)
    {
        foreach (var way in ways)
        {
            var (start, course) = (new Vector2(way.X, way.Y), new Vector2(way.Z - way.X, way.W - way.Y));
            float along = Math.Clamp(Vector2.Dot(at - start, course) / course.LengthSquared(), 0, 1);
            if (Vector2.Distance(at, start + (course * along)) < Width / 2) return true;
        }

        return false;
    }
}
