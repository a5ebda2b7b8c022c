/*
 * Forges the staff from tubes along a slightly bent line and adds the crystal last, while the
 * overrides tell Weapon how to carry it.
 */
namespace Recipes.Smithy;

/// <summary>A crooked staff with a glowing crystal between two prongs.</summary>
public sealed class Staff : Weapon
{
    protected override Vector3 BladeMiddle => new(0, 0.71f, 0);

    protected override float Raised => 0.5f;

    /// <summary>
    /// Shifts the grip half a metre down the back, as the shaft reaches far to both sides of it.
    /// </summary>
    protected override float Lowered => 0.5f;

    protected override bool HangsUpright => true;

    protected override MeshBuilder Forge()
    {
        var staff = new MeshBuilder { Color = Wood, Crease = 30 }
            .Tube(6, new(0.01f, -0.74f, 0, 0.014f), new(0.02f, -0.4f, 0.01f, 0.019f), new(0, 0, 0, 0.021f), new(-0.02f, 0.4f, 0, 0.021f), new(0, 0.68f, 0, 0.028f), new(0, 0.74f, 0, 0.03f));
        // Mirrors the prongs but not their tips: the left ends at x -0.02, height 0.98, the right
        // at 0.06, height 1.02.
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            staff.Tube(5, new(0, 0.71f, 0, 0.022f), new(0.07f * side, 0.79f, 0, 0.019f), new(0.085f * side, 0.9f, 0, 0.015f), new((0.04f + (0.02f * side)) * side, 1 + (0.02f * side), 0, 0));
        staff.Color = Leather;
        staff.Tube(6, new(0.004f, -0.1f, 0, 0.025f), new(-0.005f, 0.12f, 0, 0.025f));
        staff.Color = Brass;
        staff.Tube(6, new(0, 0.64f, 0, 0.034f), new(0, 0.67f, 0, 0.034f));
        return staff.Add(Lamplight.Revolve([new(0, -0.065f), new(0.036f, 0), new(0, 0.065f)], sides: 5), new Vector3(0, 0.87f, 0));
    }
}
