namespace Recipes.Creatures;

/// <summary>The way of a foot.</summary>
internal static class Steps
{
    /// <summary>Where a foot is against its place at rest: it goes back with the ground and swings forward again.</summary>
    /// <param name="share">How far round the step is; it comes down at 0.</param>
    /// <param name="stance">The share of a round for which it is on the ground.</param>
    /// <param name="length">How far the ground goes back under it.</param>
    public static Vector3 At(float share, float stance, float length, float lift)
    {
        share = Cycle.Wrap(share);
        if (share < stance) return new Vector3(0, 0, length * (0.5f - (share / stance)));
        float swing = (share - stance) / (1 - stance);
        return new Vector3(0, lift * MathF.Sin(MathF.PI * swing), length * (Mathx.SmoothStep(swing) - 0.5f));
    }
}
