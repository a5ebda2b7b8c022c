using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>Projects a shadow on the objects in front of the projector: the silhouette of everything that <see cref="projectCamera"/> sees.</summary>
public class ProjectShadow : Behaviour
{
    private const int Size = 512;

    private static readonly PropertyId textureId = "_ShadowTex";
    private static readonly PropertyId strengthId = "_Strength";

    /// <summary>The render target for the silhouette. When none is set, the component creates one for itself.</summary>
    public RenderTexture? rtt;

    /// <summary>The material of the projector. When none is set, the component creates one from <see cref="projectShader"/>.</summary>
    public Material? material;
    public Shader? projectShader;

    /// <summary>The shader with which the silhouette is drawn, in place of the objects' own; "effects/Outline" when none is set.</summary>
    public Shader? cameraReplaceShader;
    public Camera? projectCamera;
    public Projector? projector;
    public Camera? mainCamera;
    public float shadowStrength = 0.5f;

    // Not in the public fields, since a copy of the object would share them, and lose them with the original.
    private RenderTexture? ownTarget;
    private Material? ownMaterial;

    private Material? UsedMaterial => material.OrNull() ?? ownMaterial;

    protected override void OnFirstFrame()
    {
        if (!projectCamera || !projector) return;
        if (!rtt) ownTarget = new RenderTexture(Size, Size, TextureFormat.R8) { Name = "Projected shadow" };
        if (!material && (projectShader.OrNull() ?? Shader.Find("effects/ProjectShadow")) is { } shader) ownMaterial = new Material(shader);
        var target = rtt.OrNull() ?? ownTarget;
        UsedMaterial.OrNull()?.SetTexture(textureId, target);
        projectCamera!.TargetTexture = target;
        projectCamera.ReplacementShader = cameraReplaceShader.OrNull() ?? Shader.Find("effects/Outline");
        (projector!.Aspect, projector.Material) = (projectCamera.Aspect, UsedMaterial);
    }

    protected override void OnFrame()
    {
        UsedMaterial.OrNull()?.SetFloat(strengthId, shadowStrength);
        if (projectCamera) projectCamera!.Enabled = (mainCamera.OrNull() ?? Camera.Main.OrNull()) is { IsActiveAndEnabled: true };
    }

    protected override void Release()
    {
        base.Release();
        DestroyNow(ownTarget);
        DestroyNow(ownMaterial);
    }
}
