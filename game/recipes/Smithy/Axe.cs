namespace Recipes.Smithy;

/// <summary>A bearded woodman's axe. A glowing wedge holds its head on the haft.</summary>
public sealed class Axe : Weapon
{
    protected override Vector3 BladeMiddle => new(0.21f, 0.57f, 0);

    protected override MeshBuilder Forge()
    {
        var axe = new MeshBuilder { Color = Wood, Crease = 30 }
            .Tube(6, new(0.012f, -0.26f, 0, 0.026f), new(0, -0.2f, 0, 0.019f), new(-0.012f, 0.1f, 0, 0.018f), new(0, 0.5f, 0, 0.019f), new(0, 0.7f, 0, 0.02f));
        axe.Color = Leather;
        axe.Tube(6, new(0.002f, -0.12f, 0, 0.023f), new(-0.012f, 0.08f, 0, 0.023f));

        // The head is drawn lying down, thick at the haft and sharp at the edge.
        var head = new MeshBuilder { Color = Iron, Crease = 10 }
            .Extrude([new(-0.09f, 0.54f), new(-0.09f, 0.63f), new(0.04f, 0.65f), new(0.15f, 0.7f), new(0.2f, 0.75f), new(0.235f, 0.6f), new(0.2f, 0.38f), new(0.12f, 0.48f), new(0.04f, 0.53f)], new Vector3(0, -0.5f, 0), 1)
            .Deform(static place => new Vector3(place.X, place.Z, -place.Y * Mathx.Lerp(0.058f, 0.002f, Math.Clamp((place.X - 0.03f) / 0.17f, 0, 1))))
            .PaintFaces(static (place, _, color) => place.X > 0.15f ? color * 1.25f : color);
        return axe.Add(head).Add(Lamplight.Box(new Vector3(0, 0.705f, 0), new Vector3(0.012f, 0.02f, 0.036f)).Box(new Vector3(0.05f, 0.59f, 0), new Vector3(0.026f, 0.026f, 0.066f)));
    }
}
