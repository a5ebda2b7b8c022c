namespace Engine.Rendering.Particles;

/// <summary>Turbulence for particles: divergence-free noise, so that they hardly gather in places.</summary>
internal static class CurlNoise
{
    /// <summary>Returns the acceleration at a position, with a magnitude of about 1. Each component depends only on the other two axes.</summary>
    public static Vector3 At(Vector3 place, float time) => new(
        MathF.Sin((place.Y * 2.1f) + (time * 0.7f)) + (0.5f * MathF.Cos((place.Z * 3.7f) - (time * 1.1f))),
        0.6f * (MathF.Sin((place.Z * 1.9f) + (time * 0.9f)) + (0.5f * MathF.Cos((place.X * 4.1f) + (time * 0.8f)))),
        MathF.Sin((place.X * 2.3f) - (time * 0.6f)) + (0.5f * MathF.Cos((place.Y * 3.3f) + (time * 1.3f))));
}
