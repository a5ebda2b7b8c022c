namespace Engine.Animation;

/// <summary>A one- or two-dimensional blend tree: computes the weights of its clips.</summary>
internal static class BlendTree
{
    /// <summary>
    /// Computes the weight of each clip by gradient band interpolation. In one dimension, that is a linear blend of two neighbours.
    /// </summary>
    public static void ComputeWeights(BoundClip[] clips, Vector2 at, Span<float> weights)
    {
        float sum = 0;
        for (int i = 0; i < clips.Length; i++)
        {
            float weight = 1;
            for (int other = 0; other < clips.Length; other++)
            {
                var difference = clips[other].At - clips[i].At;
                float length = difference.LengthSquared();
                if (length > 0) weight = MathF.Min(weight, 1 - (Vector2.Dot(at - clips[i].At, difference) / length));
            }

            weights[i] = MathF.Max(weight, 0);
            sum += weights[i];
        }

        if (sum <= 0) weights[0] = sum = 1;
        for (int i = 0; i < clips.Length; i++) weights[i] /= sum;
    }
}
