using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>Depth of field: keeps objects at one distance sharp, and blurs the others.</summary>
public class DepthOfFieldSimple : PictureEffect, IImageEffect
{
    private static readonly PropertyId sizeId = "_BlurSize";
    private static readonly PropertyId distanceId = "_FocusDistance";
    private static readonly PropertyId rangeId = "_FocusRange";
    private static readonly PropertyId blurId = "_BlurTex";
    private static readonly PropertyId firstId = "Soft picture";
    private static readonly PropertyId secondId = "Softer picture";

    /// <summary>How far the focus lies behind <see cref="target"/>, in metres.</summary>
    public float range = 1;
    public float BlurSize = 10;

    /// <summary>The number of blur passes.</summary>
    public int interator = 2;

    /// <summary>The focus distance, as a fraction of the far plane's distance. Follows <see cref="target"/>, if there is one.</summary>
    public float FocusDistance = 0.5f;

    /// <summary>How far from the focus objects are completely blurred, as a fraction of the far plane's distance.</summary>
    public float FocusRange = 0.1f;

    /// <summary>The factor by which width and height of the blurred copy are smaller than those of the image.</summary>
    public int Quality = 2;
    public Material? Mat;

    /// <summary>The object that stays in focus when it moves; null for a fixed focus.</summary>
    public Transform? target;

    private Camera? eye;
    private bool isStatic;
    private bool isSampled;

    public override bool IsIdle => (isStatic && isSampled) || base.IsIdle;

    protected override Material? Material => Mat.OrNull() ?? base.Material;

    bool IImageEffect.NeedsDepth => true;

    /// <summary>Limits the effect to the next frame, or applies it to every frame, as without this call. The component must be enabled.</summary>
    /// <param name="isStatic">Whether to apply it only to the next frame.</param>
    public void BeginSample(bool isStatic) => (this.isStatic, isSampled) = (isStatic, false);

    protected override void OnEnable() => eye = GetComponent<Camera>();

    protected override Shader? FindShader() => Shader.Find("effects/DepthOfField");

    protected override void Draw(CommandBuffer commands, RenderTexture source, RenderTexture into, Material own)
    {
        isSampled = true;
        if (target && eye) FocusDistance = DistanceTo(target!.Position, eye!) / eye.Far;
        own.SetFloat(sizeId, BlurSize);
        own.SetFloat(distanceId, FocusDistance);
        own.SetFloat(rangeId, FocusRange);

        var smaller = source.Description with { Width = source.Width / Math.Max(1, Quality), Height = source.Height / Math.Max(1, Quality) };
        commands.GetTemporary(firstId, smaller);
        commands.GetTemporary(secondId, smaller);
        commands.Show(source, firstId, new Rect(0, 0, smaller.Width, smaller.Height));
        for (int i = 0; i < interator; i++)
        {
            commands.Blit(firstId, secondId, own);
            commands.Blit(secondId, firstId, own, 1);
        }

        commands.SetGlobalTexture(blurId, firstId);
        commands.Blit(source, into, own, 2);
        commands.SetGlobalTexture(blurId, RenderTarget.None);
        commands.ReleaseTemporary(firstId);
        commands.ReleaseTemporary(secondId);
    }

    private float DistanceTo(Vector3 place, Camera eye) =>
        eye.WorldToViewportPoint(place + (Vector3.Normalize(place - eye.Transform.Position) * range)).Z;
}
