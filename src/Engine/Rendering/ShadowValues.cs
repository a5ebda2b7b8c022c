using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Tells the shaders where in a shadow map a place of the world lies.</summary>
/// <remarks>
/// The map holds a square for each part of the view, side by side. All look along the same axes, so the shaders turn a place
/// only once, and each part has but a scale and an offset of its own.
/// </remarks>
public sealed class ShadowValues
{
    public const int MostParts = 3;

    /// <summary>The share of the shadow distance over which shadows fade at its end.</summary>
    private const float Fade = 0.15f;

    private static readonly PropertyId parameters = "_ShadowParams";
    private static readonly PropertyId axes = "_ShadowAxes";
    private static readonly PropertyId scales = "_ShadowScales";
    private static readonly PropertyId offsets = "_ShadowOffsets";
    private static readonly PropertyId ends = "_ShadowEnds";

    private readonly Vector4[] axis = [Vector4.UnitX, Vector4.UnitY, Vector4.UnitZ];
    private readonly Vector4[] scale = new Vector4[MostParts];
    private readonly Vector4[] offset = new Vector4[MostParts];
    private Vector4 reach;

    /// <summary>Takes up how the light sees a part of the view.</summary>
    /// <param name="end">How far from the eye the part reaches.</param>
    public void Set(int index, int parts, float end, in Matrix4x4 view, in Matrix4x4 projection)
    {
        if (index == 0) reach = new Vector4(end);
        for (int i = index; i < MostParts; i++) reach[i] = end;
        axis[0] = new Vector4(view.M11, view.M21, view.M31, 0);
        axis[1] = new Vector4(view.M12, view.M22, view.M32, 0);
        axis[2] = new Vector4(view.M13, view.M23, view.M33, 0);
        var toSquare = new Vector3(0.5f / parts, 0.5f, 0.5f);
        var size = new Vector3(projection.M11, projection.M22, projection.M33);
        scale[index] = new Vector4(size * toSquare, 0);
        offset[index] = new Vector4((((view.Translation * size) + projection.Translation) * toSquare) + new Vector3((index + 0.5f) / parts, 0.5f, 0.5f), 0);
    }

    /// <param name="strength">0 for shadows that take nothing away, 1 for full ones.</param>
    /// <param name="distance">Where shadows end.</param>
    /// <param name="resolution">The pixels along the edge of a part's square.</param>
    public void Publish(float strength, float distance, int resolution)
    {
        ShaderGlobals.SetVector(parameters, new Vector4(strength, 1 / (distance * Fade), distance, 1f / resolution));
        ShaderGlobals.SetVectors(axes, axis);
        ShaderGlobals.SetVectors(scales, scale);
        ShaderGlobals.SetVectors(offsets, offset);
        ShaderGlobals.SetVector(ends, reach);
    }

    /// <summary>Takes a place that the shaders have turned along the axes back into the world.</summary>
    public Matrix4x4 ToWorld => new(
        axis[0].X, axis[0].Y, axis[0].Z, 0,
        axis[1].X, axis[1].Y, axis[1].Z, 0,
        axis[2].X, axis[2].Y, axis[2].Z, 0,
        0, 0, 0, 1);
}
