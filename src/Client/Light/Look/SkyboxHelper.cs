using System.Collections;
using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>A sky of three layers around the camera: a background, far clouds and near clouds. Blends from one sky to the next.</summary>
/// <remarks>The textures contain only shapes. Their colours come from the materials, and from the lighting and fog of the scene.</remarks>
[Exposed]
public class SkyboxHelper : Behaviour
{
    private static readonly PropertyId pictureId = "_SkyTex";
    private static readonly PropertyId paramsId = "_SkyParams";
    private static readonly PropertyId nextPictureId = "_SkyTex2";
    private static readonly PropertyId nextParamsId = "_SkyParams2";
    private static readonly PropertyId blendId = "_Blend";

    public MeshRenderer? staticSkybox;
    public MeshRenderer? farCloud;
    public MeshRenderer? nearCloud;

    private TaskQueuedScheduler queue = null!;

    /// <summary>The most recently added instance; null after its removal.</summary>
    [Exposed] public static SkyboxHelper? instance { get; private set; }

    /// <summary>Shows a sky at once, and cancels all transitions.</summary>
    [Exposed]
    public void SetSkybox(SkyInfo staticInfo, SkyInfo farCloudInfo, SkyInfo nearCloudInfo)
    {
        queue.StopAllTask();
        Apply(staticInfo, farCloudInfo, nearCloudInfo, blend: false);
    }

    /// <summary>Blends to another sky, after all transitions that were requested before.</summary>
    /// <param name="duration">The duration of the transition, in seconds.</param>
    [Exposed]
    public void BlendToSkybox(SkyInfo staticInfo, SkyInfo farCloudInfo, SkyInfo nearCloudInfo, float duration) =>
        queue.PushAsyncAction(Blend(staticInfo, farCloudInfo, nearCloudInfo, duration));

    protected override void OnAdded()
    {
        instance = this;
        queue = GameObject.GetOrAddComponent<TaskQueuedScheduler>();
    }

    protected override void OnLateFrame()
    {
        if (Camera.Main.OrNull() is { } eye) Transform.Position = eye.Transform.Position;
    }

    protected override void OnDestroy()
    {
        if (instance == this) instance = null;
    }

    private IEnumerator Blend(SkyInfo staticInfo, SkyInfo farCloudInfo, SkyInfo nearCloudInfo, float duration)
    {
        if (duration > 0) Apply(staticInfo, farCloudInfo, nearCloudInfo, blend: true);
        for (float amount = 0; duration > 0 && amount < 1;)
        {
            amount += Time.DeltaTime / duration;
            foreach (var layer in (ReadOnlySpan<MeshRenderer?>)[staticSkybox, farCloud, nearCloud]) MaterialOf(layer)?.SetFloat(blendId, MathF.Min(amount, 1));
            yield return null;
        }

        Apply(staticInfo, farCloudInfo, nearCloudInfo, blend: false);
    }

    private void Apply(SkyInfo staticInfo, SkyInfo farCloudInfo, SkyInfo nearCloudInfo, bool blend)
    {
        Apply(staticSkybox, staticInfo, blend);
        Apply(farCloud, farCloudInfo, blend);
        Apply(nearCloud, nearCloudInfo, blend);
    }

    private static void Apply(MeshRenderer? layer, SkyInfo info, bool blend)
    {
        if (MaterialOf(layer) is not { } material) return;
        if (!blend) material.SetTexture(pictureId, info.skyTex);
        // Never null: that would be another texture format, for which drivers recompile the shader in the middle of the game.
        material.SetTexture(nextPictureId, info.skyTex);
        material.SetVector(blend ? nextParamsId : paramsId, info.skyParams);
        material.SetFloat(blendId, 0);
        material.SetKeyword("_SKYBLEND_ON", blend);
        // A layer without a texture need not be drawn.
        layer!.Enabled = blend || info.skyTex;
    }

    /// <summary>Returns the layer's own copy of its material, since other renderers may share the original.</summary>
    private static Material? MaterialOf(MeshRenderer? layer) => layer ? layer!.Material.OrNull() : null;

    /// <summary>The content of a sky layer.</summary>
    /// <param name="skyParams">The texture strip (x: height, y: start) and its place in the sky (z: start, w: height), as fractions.</param>
    [Exposed]
    public readonly record struct SkyInfo(Texture? skyTex, Vector4 skyParams);
}

/// <summary>Rotates a layer of the sky slowly.</summary>
public class SkyboxRotate : Behaviour
{
    /// <summary>Degrees per second.</summary>
    public float rotateSpeed = 0.1f;

    protected override void OnFrame() => Transform.LocalRotation *= Mathx.AngleAxis(rotateSpeed * Time.DeltaTime, Vector3.UnitY);
}

/// <summary>Hides by day what is visible only at night: the stars, and the light in windows.</summary>
public class ShownAtNight : Behaviour
{
    /// <summary>The brightness of the sky below which the object is shown. The shaders show the stars below the default value.</summary>
    public float dusk = 0.12f;

    private readonly List<MeshRenderer> renderers = [];
    private readonly List<Light> lamps = [];

    protected override void OnFirstFrame()
    {
        GetComponentsInChildren(renderers);
        GetComponentsInChildren(lamps);
    }

    protected override void OnFrame()
    {
        var sky = RenderSettings.Current.SkyColor.ToLinear();
        // Also shown during the shader warm-up: otherwise its first frame at dusk would stutter.
        bool isShown = (0.25f * sky.R) + (0.65f * sky.G) + (0.1f * sky.B) < dusk || Camera.Main is { Warmth: < 1 };
        foreach (var renderer in renderers) renderer.Enabled = isShown;
        foreach (var lamp in lamps) lamp.Enabled = isShown;
    }
}
