namespace Crafts.Movement;

/// <summary>Wave and easing functions for movements. Functions of a phase repeat with each whole number, functions of a time don't.</summary>
public static class Cycle
{
    public static float Wrap(float phase) => phase - MathF.Floor(phase);

    /// <summary>Returns the value of a cosine wave at a phase: 1 at the phase of its peak, -1 half a cycle later.</summary>
    public static float Wave(float phase, float peak = 0) => MathF.Cos((phase - peak) * MathF.Tau);

    /// <summary>Returns a smooth bump, which rises from 0 to 1 and falls again between two times. 0 at all others.</summary>
    public static float Bump(float time, float from, float to) =>
        time <= from || time >= to ? 0 : 0.5f - (0.5f * MathF.Cos((time - from) / (to - from) * MathF.Tau));

    /// <summary>Returns a smooth step from 0 to 1 between two times.</summary>
    public static float Rise(float time, float from, float to) => Mathx.SmoothStep((time - from) / (to - from));
}
