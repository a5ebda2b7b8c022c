using Engine.Graphics;
using Engine.Rendering;

namespace Recipes.Countryside;

/// <summary>Banks of clouds above the horizon: billowing tops in the sun, and bases that melt into the haze.</summary>
public sealed class Clouds : Recipe<GameObject>
{
    /// <summary>The map position from which the clouds are seen, in the centre of their circle.</summary>
    public Vector2 Center = new(128);

    public float Distance = 1050;

    /// <summary>The clouds in degrees, as seen from the centre: direction (0 north, 90 east), height above the horizon, width, thickness.</summary>
    public Vector4[] Banks = [];

    public int Seed = 1;
    public Color Sunny = new(1, 0.97f, 0.9f);
    public Color Shady = new(0.74f, 0.79f, 0.88f);
    public Material? Surface;

    private readonly record struct Billow(float Middle, float Height, float Radius);

    protected override GameObject Build(RecipeContext context)
    {
        var all = context.CreateObject(nameof(Clouds));
        foreach (var bank in Banks)
        {
            // Three layers, the nearest lowest, give a cloud its depth.
            var cloud = new MeshBuilder();
            var dice = new SeededRandom(Seed + (int)(bank.X * 10));
            for (int layer = 0; layer < 3; layer++) AddLayer(cloud, bank, layer / 2f, dice);
            context.AddMesh(context.CreateObject("Bank", all), cloud.ToMesh("Bank"), Surface, ShadowCasting.Off);
        }

        return all;
    }

    /// <summary>Adds one of the layers that give a cloud its depth: a billowing outline that fades out downwards.</summary>
    /// <param name="bank">The cloud, as in <see cref="Banks"/>.</param>
    /// <param name="near">0 for the farthest layer, 1 for the nearest.</param>
    private void AddLayer(MeshBuilder cloud, Vector4 bank, float near, SeededRandom dice)
    {
        float width = bank.Z * (1 - (near * 0.25f)), thick = bank.W * (1 - (near * 0.45f)), middle = bank.X + (bank.Z * dice.Between(-0.12f, 0.12f) * near);
        var billows = Enumerable.Range(0, 34).Select(_ =>
        {
            float at = dice.Between(-0.5f, 0.5f), full = 1 - (4 * at * at);
            return new Billow(at * width, thick * full * dice.Between(0.05f, 0.7f), MathF.Max(thick * (0.1f + (0.16f * full)), width * 0.045f) * dice.Between(0.5f, 1.3f));
        }).ToArray();

        const int Columns = 84;
        var light = Color.Lerp(Shady, Sunny, 0.55f + (near * 0.45f));
        for (int i = 0; i < Columns; i++)
        {
            float from = Mathx.Lerp(-width, width, i / (float)Columns) * 0.62f, to = Mathx.Lerp(-width, width, (i + 1f) / Columns) * 0.62f;
            float left = TopAt(billows, from), right = TopAt(billows, to);
            if (left <= 0 || right <= 0) continue;
            Vector3 At(float across, float height) => Place(middle + across, bank.Y + height, 1 - (near * 0.03f));
            var (softLeft, softRight) = (left - (thick * 0.2f), right - (thick * 0.2f));
            AddBand(cloud, At(from, softLeft), At(from, left), At(to, right), At(to, softRight), Color.Lerp(Shady, light, 0.55f).WithAlpha(0.96f), light);
            AddBand(cloud, At(from, -thick * 0.3f), At(from, softLeft), At(to, softRight), At(to, -thick * 0.3f), Shady.WithAlpha(0), Color.Lerp(Shady, light, 0.55f).WithAlpha(0.96f));
        }
    }

    private static float TopAt(Billow[] billows, float across)
    {
        float top = 0;
        foreach (var billow in billows)
            if (MathF.Abs(across - billow.Middle) < billow.Radius)
                top = MathF.Max(top, billow.Height + MathF.Sqrt((billow.Radius * billow.Radius) - ((across - billow.Middle) * (across - billow.Middle))));
        return top;
    }

    /// <summary>Adds a quad with a gradient between the colours of its lower and upper edge, whose alpha is the opacity.</summary>
    private static void AddBand(MeshBuilder cloud, Vector3 lowLeft, Vector3 left, Vector3 right, Vector3 lowRight, Color below, Color above)
    {
        cloud.Add(new MeshBuilder().Quad(lowLeft, left, right, lowRight).Paint((place, _, _) => ColorAt(place)).SetAlpha(place => ColorAt(place).A));

        Color ColorAt(Vector3 place) => place == left || place == right ? above : below;
    }

    private Vector3 Place(float direction, float elevation, float nearness)
    {
        var (sin, cos) = MathF.SinCos(direction * Mathx.DegreesToRadians);
        float away = Distance * nearness;
        return new Vector3(Center.X + (sin * away), MathF.Tan(elevation * Mathx.DegreesToRadians) * away, Center.Y + (cos * away));
    }
}
