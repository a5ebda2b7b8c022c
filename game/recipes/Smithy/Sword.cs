/*
 * Forges the sword around the grip at the origin: blade, glowing line, guard, leather grip and
 * pommel. The builder's colour is switched before each part that is drawn directly into it.
 */
namespace Recipes.Smithy;

/// <summary>A broad short sword with a glowing line in its blade.</summary>
public sealed class Sword : Weapon
{
    protected override Vector3 BladeMiddle => new(0, 0.55f, 0);

    protected override MeshBuilder Forge()
    {
        var sword = new MeshBuilder { Crease = 10 };
        // Four sides, squashed to 0.043 by 0.011, give a flat blade with two edges.
        sword.Add(new MeshBuilder { Color = Iron, Crease = 10 }
            .Revolve([new(0.8f, 0.1f), new(0.86f, 0.5f), new(1, 0.72f), new(0, 0.94f)], sides: 4).Deform(static place => place * new Vector3(0.043f, 1, 0.011f)));
        // Deeper than the blade, which is at most 0.022 thick, so the line shows on both faces.
        sword.Add(Lamplight.Box(new Vector3(0, 0.38f, 0), new Vector3(0.009f, 0.4f, 0.0235f)));
        sword.Color = Brass;
        sword.Tube(5, new(-0.13f, 0.125f, 0, 0), new(-0.11f, 0.11f, 0, 0.017f), new(0, 0.09f, 0, 0.025f), new(0.11f, 0.11f, 0, 0.017f), new(0.13f, 0.125f, 0, 0));
        sword.Color = Leather;
        sword.Tube(6, new(0, -0.09f, 0, 0.016f), new(0, -0.01f, 0, 0.02f), new(0, 0.08f, 0, 0.017f));
        sword.Color = Brass;
        return sword.Sphere(new Vector3(0, -0.11f, 0), 0.028f, 0);
    }
}
