namespace Crafts.Movement;

/// <summary>Parts of movements that come round again. A share is how far round they are; only what is behind the point counts.</summary>
public static class Cycle
{
    public static float Wrap(float share) => share - MathF.Floor(share);

    /// <summary>Swings between -1 and 1, and is highest at a share.</summary>
    public static float Wave(float share, float highest = 0) => MathF.Cos((share - highest) * MathF.Tau);

    /// <summary>Rises softly from 0 to 1 and falls again between two moments.</summary>
    public static float Bump(float time, float from, float to) =>
        time <= from || time >= to ? 0 : 0.5f - (0.5f * MathF.Cos((time - from) / (to - from) * MathF.Tau));

    /// <summary>Goes softly from 0 to 1 between two moments.</summary>
    public static float Rise(float time, float from, float to) => Mathx.SmoothStep((time - from) / (to - from));
}
