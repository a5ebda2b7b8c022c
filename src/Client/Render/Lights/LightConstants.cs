/*
 * Collects light values in fields and arrays and writes them to a command buffer in three steps.
 * SetupMainLight comes before SetupShadow, because it decides the mixed lighting mode that
 * SetupShadow reads. SetupAdditionalLight numbers the other visible lights and fills one array
 * slot for each through SetLight. SetupShadow sends worldToShadow and shadowmapSize as it finds
 * them, so they must be filled before. The fields outlive a call: what isn't set again is sent as
 * it was last.
 */
using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>How baked and real-time light are combined.</summary>
public enum MixedLightingSetup
{
    None = 0,
    ShadowMask = 1,
    Subtractive = 2,
}

/// <summary>Sets the shader globals for the lights that a camera sees, and for the shadows of the main light.</summary>
/// <remarks>A command buffer sets the values, so that the passes of this camera use them even if another camera is rendered in between.</remarks>
public sealed class LightConstants
{
    internal const int MaxLights = 32;
    internal const int MaxCascades = 4;

    private static readonly PropertyId lightDirectionId = KeywordStrings.LightDirection;
    private static readonly PropertyId mainLightPositionId = "_MainLightPosition";
    private static readonly PropertyId mainLightColorId = "_MainLightColor";
    private static readonly PropertyId shadowParamId = "_MainLightShadowParams";
    private static readonly PropertyId countId = "_AdditionalLightsCount";
    private static readonly PropertyId positionsId = "_AdditionalLightsPosition";
    private static readonly PropertyId colorsId = "_AdditionalLightsColor";
    private static readonly PropertyId attenuationsId = "_AdditionalLightsAttenuation";
    private static readonly PropertyId spotDirectionsId = "_AdditionalLightsSpotDir";
    private static readonly PropertyId occlusionProbesId = "_AdditionalLightsOcclusionProbes";
    private static readonly PropertyId worldToShadowId = "_MainLightWorldToShadow";
    private static readonly PropertyId radiiId = "_CascadeShadowSplitSphereRadii";
    private static readonly PropertyId shadowmapSizeId = "_MainLightShadowmapSize";
    private static readonly PropertyId shadowFadeId = "_ShadowFadeCenterAndDistance";
    private static readonly PropertyId[] spheresIds = NumberedIds("_CascadeShadowSplitSpheres");
    private static readonly PropertyId[] offsetsIds = NumberedIds("_MainLightShadowOffset");

    /// <summary>
    /// Read by SetupMainLight and again by SetupShadow. A change between the two calls would make
    /// the shadow parameters and the keyword disagree.
    /// </summary>
    public bool softShadow = true;
    public Vector4 lightDirection;
    /// <summary>
    /// X is the strength of the shadows; Y is 1 for soft shadows and 0 for hard ones.
    /// </summary>
    public Vector4 shadowParam;

    /// <summary>1 / width, 1 / height, width and height of the shadow map in pixels.</summary>
    public Vector4 shadowmapSize;
    public Vector4 mainLightPosition = new(0, 0, 1, 0);
    public Color mainLightColor = Color.Black;

    /// <summary>The matrices from world space to the shadow map, one for each cascade. Unused ones are zero and find no shadow.</summary>
    public readonly Matrix4x4[] worldToShadow = new Matrix4x4[MaxCascades + 1];
    public readonly Vector4[] additionalLightsPosition = new Vector4[MaxLights];
    public readonly Vector4[] additionalLightsColor = new Vector4[MaxLights];
    public readonly Vector4[] additionalLightsAttenuation = new Vector4[MaxLights];
    public readonly Vector4[] additionalLightsSpotDir = new Vector4[MaxLights];
    public readonly Vector4[] additionalLightsOcclusionProbes = new Vector4[MaxLights];
    public MixedLightingSetup mixedLighting;

    // ---- The main light --------------------------------------------------------------------------------------

    /// <summary>Sets the globals of the main light. Without one, sets its colour to black, to replace the light of another camera.</summary>
    public void SetupMainLight(CommandBuffer cmd, in ContextStatus status)
    {
        // Both values are reset first, since the instance may still hold those of an earlier call.
        mixedLighting = MixedLightingSetup.None;
        mainLightColor = Color.Black;
        if (status.mainLightIndex >= 0)
        {
            var light = status.cullingResults.VisibleLights[status.mainLightIndex];
            // Negated to point towards the light. W is 0 because this is a direction, not a
            // position.
            lightDirection = mainLightPosition = new Vector4(-light.Forward, 0);
            mainLightColor = light.FinalColor;
            shadowParam = new Vector4(light.Light.ShadowStrength * SceneLook.ShadowStrength, softShadow ? 1 : 0, 0, 0);
            // Only a mixed light that casts shadows uses the shadow mask. In all other cases the
            // two mask keywords below are turned off, also if an earlier camera had turned them
            // on.
            if (light.Light is { Baking: LightBaking.Mixed, Shadows: not LightShadows.None }) mixedLighting = MixedLightingSetup.ShadowMask;
        }

        cmd.SetGlobalVector(lightDirectionId, lightDirection);
        cmd.SetGlobalVector(mainLightPositionId, mainLightPosition);
        cmd.SetGlobalVector(mainLightColorId, mainLightColor);
        cmd.SetGlobalVector(shadowParamId, shadowParam);
        CoreUtils.SetKeyword(cmd, KeywordStrings.MixedLightingShadowmask, mixedLighting == MixedLightingSetup.ShadowMask);
        CoreUtils.SetKeyword(cmd, KeywordStrings.ShadowMask, mixedLighting == MixedLightingSetup.ShadowMask);
    }

    // ---- Additional lights -----------------------------------------------------------------------------------

    /// <summary>
    /// Gives the lights their indices in the shader arrays, and returns how many have one. The main light and those beyond <see cref="MaxLights"/>
    /// get -1.
    /// </summary>
    public static int BuildAdditionalLightIndexMap(ref ContextStatus status)
    {
        var numbers = status.cullingResults.LightNumbers;
        int count = 0;
        // Writes into the culling results themselves. With four lights and the main light at index
        // 1, the numbers become 0, -1, 1, 2 and the count is 3. Once the count reaches the maximum
        // it stays there, and the remaining lights get -1.
        for (int i = 0; i < numbers.Length; i++) numbers[i] = i == status.mainLightIndex || count == MaxLights ? -1 : count++;
        return status.additionalLightsCount = count;
    }

    public void SetupAdditionalLight(CommandBuffer cmd, ref ContextStatus status, bool perVertex, int perObjectLimit)
    {
        int count = BuildAdditionalLightIndexMap(ref status);
        status.cullingResults.LampsPerObject = perObjectLimit;
        // This is the limit for one object, not the number of visible lights.
        cmd.SetGlobalVector(countId, new Vector4(count > 0 ? perObjectLimit : 0, 0, 0, 0));
        bool isOn = count > 0 && perObjectLimit > 0;
        CoreUtils.SetKeyword(cmd, KeywordStrings.AdditionalLightsVertex, isOn && perVertex);
        CoreUtils.SetKeyword(cmd, KeywordStrings.AdditionalLightsPixel, isOn && !perVertex);
        CoreUtils.SetKeyword(cmd, KeywordStrings.AimedLamps, isOn && status.cullingResults.HasAimedLamps);
        // The count and the keywords are already set to off, so the arrays needn't be sent.
        if (count == 0) return;

        // Instanced objects use the first lights without checking the count: unused ones must be black.
        additionalLightsColor.AsSpan(count).Clear();
        var lights = status.cullingResults.VisibleLights;
        var numbers = status.cullingResults.LightNumbers;
        // Both lists have the same order, but the number is the slot in the arrays, which differs
        // from the index after a skipped light.
        for (int i = 0; i < lights.Count; i++)
            if (numbers[i] >= 0) SetLight(numbers[i], lights[i]);
        cmd.SetGlobalVectors(positionsId, additionalLightsPosition);
        cmd.SetGlobalVectors(colorsId, additionalLightsColor);
        cmd.SetGlobalVectors(attenuationsId, additionalLightsAttenuation);
        cmd.SetGlobalVectors(spotDirectionsId, additionalLightsSpotDir);
        cmd.SetGlobalVectors(occlusionProbesId, additionalLightsOcclusionProbes);
    }

    private void SetLight(int slot, in VisibleLight light)
    {
        additionalLightsColor[slot] = light.FinalColor;
        // Starts with the values of a directional light: zero scales, so neither distance nor
        // angle changes its brightness.
        additionalLightsAttenuation[slot] = new Vector4(0, 1, 0, 1);
        additionalLightsSpotDir[slot] = new Vector4(0, 0, 1, 0);
        int channel = light.Light.MaskChannel;
        // Y tells a light without a mask channel from one that uses channel 0: channel 2 gives (2,
        // 0, -1, -1), channel -1 gives (0, 1, -1, -1).
        additionalLightsOcclusionProbes[slot] = new Vector4(Math.Max(channel, 0), channel < 0 ? 1 : 0, -1, -1);
        if (light.Kind == LightKind.Directional)
        {
            additionalLightsPosition[slot] = new Vector4(-light.Forward, 0);
            return;
        }

        additionalLightsPosition[slot] = new Vector4(light.Position, 1);
        // The minimum avoids a division by zero for a light without range.
        float square = MathF.Max(light.Range * light.Range, 1e-4f);
        // For shaders that fade a light only over the last fifth of its range.
        float fade = (0.64f * square) - square;
        // A range of 10 gives a square of 100 and a fade of -36, so X is 0.01 and Y about 2.78. Z
        // and W keep a point light independent of the angle.
        var attenuation = new Vector4(1 / square, -square / fade, 0, 1);
        if (light.Kind == LightKind.Spot)
        {
            additionalLightsSpotDir[slot] = new Vector4(-light.Forward, 0);
            // The angles are for the whole cone, so they are halved. The cosine falls as the angle
            // grows, which makes the inner value the larger one.
            float outer = MathF.Cos(light.SpotAngle * Mathx.DegreesToRadians / 2);
            float inner = MathF.Cos(light.Light.InnerSpotAngle * Mathx.DegreesToRadians / 2);
            // Z and W turn the cosine of an angle into a brightness: 0 at the outer edge, 1 at the
            // inner one. For cosines of 0.5 and 1 they are 2 and -1. The minimum prevents a
            // division by zero when both angles are equal.
            float range = MathF.Max(0.001f, inner - outer);
            (attenuation.Z, attenuation.W) = (1 / range, -outer / range);
        }

        additionalLightsAttenuation[slot] = attenuation;
    }

    // ---- Shadows ---------------------------------------------------------------------------------------------

    public void SetupShadow(CommandBuffer cmd, ReadOnlySpan<ShadowSplit> splits, Camera camera, float distance)
    {
        var radii = Vector4.Zero;
        // Reads all four cascades, so the span needs four entries even if fewer are in use.
        for (int i = 0; i < MaxCascades; i++)
        {
            cmd.SetGlobalVector(spheresIds[i], splits[i].CullingSphere);
            // W is the radius of the sphere. Its square can be compared with a squared distance,
            // without a square root.
            radii[i] = splits[i].CullingSphere.W * splits[i].CullingSphere.W;
        }

        cmd.SetGlobalVector(radiiId, radii);
        cmd.SetGlobalMatrices(worldToShadowId, worldToShadow);
        cmd.SetGlobalVector(shadowmapSizeId, shadowmapSize);
        if (softShadow) SetupOffsets(cmd);
        // Depends on the mode that SetupMainLight chose for this camera.
        if (mixedLighting == MixedLightingSetup.ShadowMask) SetupFade(cmd, camera, distance);
        CoreUtils.SetKeyword(cmd, KeywordStrings.MainLightShadows, true);
        CoreUtils.SetKeyword(cmd, KeywordStrings.MainLightShadowCascades, true);
        CoreUtils.SetKeyword(cmd, KeywordStrings.SoftShadows, softShadow);
    }

    private void SetupOffsets(CommandBuffer cmd)
    {
        // The four offsets are the corners of a square around the sample, half a pixel away on
        // each axis: (-0.5, -0.5), (0.5, -0.5), (-0.5, 0.5) and (0.5, 0.5), scaled from pixels to
        // fractions of the shadow map.
        for (int i = 0; i < offsetsIds.Length; i++)
            cmd.SetGlobalVector(offsetsIds[i], new Vector4((i % 2) - 0.5f, (i / 2) - 0.5f, 0, 0) * new Vector4(shadowmapSize.X, shadowmapSize.Y, 0, 0));
    }

    private static void SetupFade(CommandBuffer cmd, Camera camera, float distance)
    {
        var ahead = camera.Transform.Forward with { Y = 0 };
        // A camera that looks straight up or down has no horizontal direction. Normalizing zero
        // would give NaN, so the centre then stays at the camera.
        ahead = ahead.LengthSquared() > 0 ? Vector3.Normalize(ahead) : Vector3.Zero;
        // For a distance of 30 the centre lies about 8 ahead of the camera, and W is 5 / 30, about
        // 0.167.
        cmd.SetGlobalVector(shadowFadeId, new Vector4(camera.Transform.Position + (ahead * (0.26666f * distance)), 5 / MathF.Max(distance, 0.01f)));
    }

    private static PropertyId[] NumberedIds(string name) => [name + "0", name + "1", name + "2", name + "3"];
}
