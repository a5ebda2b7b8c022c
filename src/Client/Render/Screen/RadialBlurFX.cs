using Engine.Graphics;
using KX.Utility;

namespace KX.Game;

/// <summary>Radial blur: blurs the image outwards from a point, as if the camera rushed towards it.</summary>
public class RadialBlurFX : PictureEffect
{
    private static readonly PropertyId strengthId = "_Strength";
    private static readonly PropertyId distanceId = "_SampleDist";
    private static readonly PropertyId impactId = "_ColorImpact";
    private static readonly PropertyId centerId = "_Center";

    /// <summary>A factor on the opacity of the blur. The opacity increases with the distance from <see cref="blurCenter"/>.</summary>
    public float ColorImpact = 1;
    public float blurStrength = 2;
    public float sampleDistance = 0.25f;

    /// <summary>Position in the image, from (0, 0) in the lower left corner to (1, 1).</summary>
    public Vector2 blurCenter = new(0.5f, 0.5f);
    public bool activeFX;
    public Shader? radialBlurShader;
    public Material? radialBlurFxMaterial;

    private bool hasLoggedError;

    public override bool IsIdle => !activeFX || !Material;

    protected override Material? Material
    {
        get
        {
            if ((radialBlurFxMaterial.OrNull() ?? base.Material) is { } found) return found;
            if (activeFX && !hasLoggedError) GameLog.LogError("radialBlurFxMaterial is null");
            hasLoggedError |= activeFX;
            return null;
        }
    }

    protected override Shader? FindShader() => radialBlurShader.OrNull() ?? Shader.Find("effects/RadialBlur");

    protected override void Draw(CommandBuffer commands, RenderTexture source, RenderTexture target, Material own)
    {
        own.SetFloat(strengthId, blurStrength);
        own.SetFloat(distanceId, sampleDistance);
        own.SetFloat(impactId, ColorImpact);
        own.SetVector(centerId, new Vector4(blurCenter, 0, 0));
        commands.Blit(source, target, own);
    }
}
