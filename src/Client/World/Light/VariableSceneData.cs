using System.Runtime.InteropServices;

namespace KX;

/// <summary>The light and the fog that change from place to place within a scene.</summary>
public struct VariableSceneData
{
    public Color sceneLightColor;
    public float sceneLightIntensity;
    public Color charactorLightColor;
    public float charactorLightIntensity;
    public Color sceneAmbientSky;
    public Color sceneAmbientEquater;
    public Color sceneAmbientGround;
    public Color charactorAmbientSky;
    public Color charactorAmbientEquater;
    public Color charactorAmbientGround;
    public float fogStart;
    public float fogEnd;
    public float fogPow;
    public Color fogColor;
    public float heightFogStart;
    public float heightFogEnd;
    public float heightFogRoot;
    public Color heightFogColor;

    /// <summary>A part of the way from one to the other, for all numbers alike.</summary>
    public static VariableSceneData Lerp(VariableSceneData from, in VariableSceneData to, float t)
    {
        // Rounding must not keep the last step from arriving.
        if (t >= 1) return to;
        var values = MemoryMarshal.Cast<VariableSceneData, float>(new Span<VariableSceneData>(ref from));
        var targets = MemoryMarshal.Cast<VariableSceneData, float>(new ReadOnlySpan<VariableSceneData>(in to));
        for (int i = 0; i < values.Length; i++) values[i] = Mathx.Lerp(values[i], targets[i], t);
        return from;
    }
}
