/*
 * Hands the visible lights to shaders as global vectors, with the sun apart from the others.
 * Publish numbers the lights without the sun from 0, and Set fills the slot of that number in four
 * parallel arrays. The numbers also go into the culling results, to link each visible light to its
 * slot. The arrays are reused by later calls and uploaded whole.
 */
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Sets the shader globals of the lights in a view.</summary>
internal sealed class LightGlobals
{
    private const int MaxAdditionalLights = 32;

    private static readonly PropertyId sunPosition = "_MainLightPosition";
    private static readonly PropertyId sunColor = "_MainLightColor";
    private static readonly PropertyId positions = "_AdditionalLightsPosition";
    private static readonly PropertyId colors = "_AdditionalLightsColor";
    private static readonly PropertyId attenuations = "_AdditionalLightsAttenuation";
    private static readonly PropertyId directions = "_AdditionalLightsSpotDir";

    private readonly Vector4[] position = new Vector4[MaxAdditionalLights];
    private readonly Vector4[] color = new Vector4[MaxAdditionalLights];
    private readonly Vector4[] attenuation = new Vector4[MaxAdditionalLights];
    private readonly Vector4[] direction = new Vector4[MaxAdditionalLights];

    public void Publish(CullingResults seen, int sun)
    {
        // Without a sun the direction points up, so that it still has length 1, and the colour is
        // black.
        ShaderGlobals.SetVector(sunPosition, sun < 0 ? new Vector4(0, 1, 0, 0) : new Vector4(-seen.VisibleLights[sun].Forward, 0));
        ShaderGlobals.SetVector(sunColor, sun < 0 ? Color.Black : seen.VisibleLights[sun].FinalColor);

        int count = 0;
        for (int i = 0; i < seen.VisibleLights.Count; i++)
        {
            // With the sun at index 1 of three lights, the numbers are 0, -1, 1.
            seen.LightNumbers[i] = i == sun ? -1 : count;
            if (i != sun) Set(count++, seen.VisibleLights[i]);
        }

        ShaderGlobals.SetKeyword("_ADDITIONAL_LIGHTS", count > 0);
        ShaderGlobals.SetKeyword("AIMED_LAMPS", seen.HasAimedLamps);
        if (count == 0) return;
        // Shaders that draw many instances at once read the first lights without checking the count.
        color.AsSpan(count).Clear();
        ShaderGlobals.SetVectors(positions, position);
        ShaderGlobals.SetVectors(colors, color);
        ShaderGlobals.SetVectors(attenuations, attenuation);
        ShaderGlobals.SetVectors(directions, direction);
    }

    private void Set(int slot, in VisibleLight light)
    {
        bool far = light.Kind == LightKind.Directional;
        position[slot] = far ? new Vector4(-light.Forward, 0) : new Vector4(light.Position, 1);
        color[slot] = light.FinalColor;
        direction[slot] = new Vector4(-light.Forward, 0);
        // X is the inverse squared range: 0.01 for range 10, and 0 for directional lights. Z = 0
        // and W = 1 give a cone factor of 1 at any angle.
        attenuation[slot] = new Vector4(far ? 0 : 1 / MathF.Max(light.Range * light.Range, 1e-4f), 0, 0, 1);
        if (light.Kind != LightKind.Spot) return;

        float outer = MathF.Cos(light.SpotAngle * Mathx.DegreesToRadians / 2);
        float inner = MathF.Cos(MathF.Min(light.Light.InnerSpotAngle, light.SpotAngle) * Mathx.DegreesToRadians / 2);
        // Cosine * Z + W is 0 at the outer edge and 1 at the inner one. Full angles of 30 and 21.8
        // degrees give about 62 and -60. The minimum prevents a division by zero when both angles
        // are equal.
        float scale = 1 / MathF.Max(inner - outer, 0.001f);
        attenuation[slot] = attenuation[slot] with { Z = scale, W = -outer * scale };
    }
}
