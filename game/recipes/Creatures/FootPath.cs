namespace Recipes.Creatures;

/// <summary>The path of a foot in a walk cycle.</summary>
internal static class FootPath
{
    /// <summary>Returns the offset of a foot from its rest position: it moves back with the ground, and then swings forward.</summary>
    /// <param name="share">The phase of the cycle; the foot lands at 0.</param>
    /// <param name="stance">The fraction of the cycle for which the foot is on the ground.</param>
    /// <param name="length">The distance that the foot moves back with the ground, in metres.</param>
    /// <param name="lift">The height of the foot in the middle of its swing, in metres.</param>
    public static Vector3 At(float share, float stance, float length, float lift)
    {
        share = Cycle.Wrap(share);
        if (share < stance) return new Vector3(0, 0, length * (0.5f - (share / stance)));
        float swing = (share - stance) / (1 - stance);
        return new Vector3(0, lift * MathF.Sin(MathF.PI * swing), length * (Mathx.SmoothStep(swing) - 0.5f));
    }
}
