using Engine.Graphics;
using Engine.Rendering;

namespace Recipes.Countryside;

/// <summary>A gull that flies along +z. "Wing L" and "Wing R" rotate at the shoulder, and their outer parts, "Hand", at the wrist.</summary>
public sealed class Gull : Recipe<GameObject>
{
    private const float Arm = 0.3f, Hand = 0.44f;

    public Color White = new(0.95f, 0.94f, 0.9f);
    public Color Grey = new(0.8f, 0.83f, 0.89f);
    public Color Tips = new(0.12f, 0.12f, 0.15f);
    public Color Beak = new(0.95f, 0.65f, 0.2f);
    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        var gull = context.CreateObject(nameof(Gull));
        var body = context.CreateObject("Body", gull);
        context.AddMesh(body, BuildBody().ToMesh("Body"), Surface, ShadowCasting.Off);
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            string name = side < 0 ? "L" : "R";
            var wing = context.CreateObject($"Wing {name}", body, new Vector3(0.05f * side, 0.03f, 0.06f));
            context.AddMesh(wing, BuildWingPart(side * Arm, new(0.12f, -0.14f), new(0.16f, -0.12f), isTip: false).ToMesh($"Arm {name}"), Surface, ShadowCasting.Off);
            var hand = context.CreateObject("Hand", wing, new Vector3(side * Arm, 0, 0));
            context.AddMesh(hand, BuildWingPart(side * Hand, new(0.16f, -0.12f), new(-0.1f, -0.2f), isTip: true).ToMesh($"Hand {name}"), Surface, ShadowCasting.Off);
        }

        return gull;
    }

    private MeshBuilder BuildBody()
    {
        var body = new MeshBuilder { Crease = 50, Color = White }
            .Sweep([new(0, 0, -0.24f), new(0, 0, -0.08f), new(0, 0, 0.1f), new(0, 0.02f, 0.22f), new(0, 0.02f, 0.3f)], [0.02f, 0.045f, 0.055f, 0.045f, 0.02f], sides: 7);
        Plate(body, new(0, 0, -0.18f), new(-0.08f, 0, -0.4f), new(0.08f, 0, -0.4f));
        body.Color = Beak;
        return body.Sweep([new(0, 0.015f, 0.29f), new(0, 0, 0.36f)], [0.014f, 0.002f], sides: 4);
    }

    /// <summary>Builds a part of a wing, flat from its joint at the origin to its end: grey from above, white from below.</summary>
    /// <param name="reach">The length; negative for the left wing.</param>
    /// <param name="root">The z coordinates of the front and the back edge at the joint.</param>
    /// <param name="end">The z coordinates of the front and the back edge at the end.</param>
    /// <param name="isTip">Whether it is the outer part, whose end is dark.</param>
    private MeshBuilder BuildWingPart(float reach, Vector2 root, Vector2 end, bool isTip)
    {
        Vector3 a = new(0, 0, root.X), b = new(reach, 0, end.X), c = new(reach, 0, end.Y), d = new(0, 0, root.Y);
        var blade = new MeshBuilder { Crease = 0 };
        Plate(blade, a, b, c);
        Plate(blade, a, c, d);
        return blade.Paint((place, normal, _) => isTip && place.X != 0 ? Tips : normal.Y > 0 ? Grey : White);
    }

    private static void Plate(MeshBuilder into, Vector3 a, Vector3 b, Vector3 c) => into.Triangle(a, b, c).Triangle(a, c, b);
}
