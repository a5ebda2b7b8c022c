using System.Collections;
using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>Three layers of sky around the eye: one that stands still, far clouds and near ones. Others choose their pictures, and blend from one sky to the next.</summary>
/// <remarks>The layers bring shapes. What colours these have, the air says.</remarks>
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

    /// <summary>That of the scene that came last.</summary>
    [Exposed] public static SkyboxHelper? instance { get; private set; }

    /// <summary>Shows a sky at once. One that is on its way is given up.</summary>
    [Exposed]
    public void SetSkybox(SkyInfo staticInfo, SkyInfo farCloudInfo, SkyInfo nearCloudInfo)
    {
        queue.StopAllTask();
        Apply(staticInfo, farCloudInfo, nearCloudInfo, blend: false);
    }

    /// <summary>Goes over to a sky, after those that were asked for before.</summary>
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
        // Never none: that would be another kind of texture, for which drivers finish the program anew in the middle of play.
        material.SetTexture(nextPictureId, info.skyTex);
        material.SetVector(blend ? nextParamsId : paramsId, info.skyParams);
        material.SetFloat(blendId, 0);
        material.SetKeyword("_SKYBLEND_ON", blend);
        // What shows nothing need not be drawn.
        layer!.Enabled = blend || info.skyTex;
    }

    /// <summary>Each layer's own: others may wear the same.</summary>
    private static Material? MaterialOf(MeshRenderer? layer) => layer ? layer!.Material.OrNull() : null;

    /// <summary>What a layer shows.</summary>
    /// <param name="skyParams">What the layer's shader makes of it.</param>
    [Exposed]
    public readonly record struct SkyInfo(Texture? skyTex, Vector4 skyParams);
}

/// <summary>Turns a layer of the sky slowly round.</summary>
public class SkyboxRotate : Behaviour
{
    /// <summary>Degrees in a second.</summary>
    public float rotateSpeed = 0.1f;

    protected override void OnFrame() => Transform.LocalRotation *= Mathx.AngleAxis(rotateSpeed * Time.DeltaTime, Vector3.UnitY);
}

/// <summary>Leaves out by day what only the night has: the stars, and the light in windows.</summary>
public class ShownAtNight : Behaviour
{
    /// <summary>How bright the sky is when it comes. The shaders know that of the stars, too.</summary>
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
        // What is drawn for the first time at dusk would make that stutter.
        bool isShown = (0.25f * sky.R) + (0.65f * sky.G) + (0.1f * sky.B) < dusk || Camera.Main is { Warmth: < 1 };
        foreach (var renderer in renderers) renderer.Enabled = isShown;
        foreach (var lamp in lamps) lamp.Enabled = isShown;
    }
}
