namespace Engine.Animation;

/// <summary>Shares out a figure's movement among clips that lie along a line or over a plane.</summary>
internal static class BlendWeights
{
    /// <summary>Each clip counts fully at its own place and fades towards every other; along a line that is a plain blend of two neighbours.</summary>
    public static void Find(ClipPlan[] clips, Vector2 at, Span<float> weights)
    {
        float sum = 0;
        for (int i = 0; i < clips.Length; i++)
        {
            float weight = 1;
            for (int other = 0; other < clips.Length; other++)
            {
                var way = clips[other].At - clips[i].At;
                float length = way.LengthSquared();
                if (length > 0) weight = MathF.Min(weight, 1 - (Vector2.Dot(at - clips[i].At, way) / length));
            }

            weights[i] = MathF.Max(weight, 0);
            sum += weights[i];
        }

        if (sum <= 0) weights[0] = sum = 1;
        for (int i = 0; i < clips.Length; i++) weights[i] /= sum;
    }
}
