using Engine.Graphics;
using KX.Game;

namespace KX;

/// <summary>An area that changes the sky. The new sky stays until something else changes it, also after the hero has left.</summary>
public sealed class SkyboxArea : AreaComponent
{
    /// <summary>Seconds in which the sky changes when the hero enters the area.</summary>
    public float fadeTime = 2;
    public SkyInfo staticSky = new();
    public SkyInfo farCloud = new();
    public SkyInfo nearCloud = new();

    protected override void OnEnterArea() =>
        SkyboxHelper.instance.OrNull()?.BlendToSkybox(staticSky.GetSkyInfo(), farCloud.GetSkyInfo(), nearCloud.GetSkyInfo(), fadeTime);

    protected override void OnLeaveArea()
    {
    }
}

/// <summary>The settings of a sky layer, as designers edit them: which of the eight strips of a texture it shows, and where.</summary>
[Record]
public sealed class SkyInfo
{
    private const float Strip = 0.125f;

    private static readonly PropertyId pictureId = "_SkyTex";
    private static readonly PropertyId paramsId = "_SkyParams";

    public Texture2D? skyTex;

    /// <summary>The number of texture strips that the layer shows, beginning with the index <see cref="texId"/>.</summary>
    public int texH = 1;
    public int texId;

    /// <summary>The start of the layer on the sky's mesh, as a vertical texture coordinate. Its height is <see cref="skyScale"/>.</summary>
    public float skyOffset = 0.5f;
    public float skyScale = 0.5f;

    public SkyboxHelper.SkyInfo GetSkyInfo() => new(skyTex, new Vector4(texH * Strip, texId * Strip, skyOffset, skyScale));

    public void FromSkyInfo(SkyboxHelper.SkyInfo info)
    {
        skyTex = info.skyTex as Texture2D;
        (texH, texId) = ((int)MathF.Round(info.skyParams.X / Strip), (int)MathF.Round(info.skyParams.Y / Strip));
        (skyOffset, skyScale) = (info.skyParams.Z, info.skyParams.W);
    }

    /// <summary>Copies the current settings of a sky layer from its material. Null changes nothing.</summary>
    public void FromMaterial(Material? material)
    {
        if (material) FromSkyInfo(new SkyboxHelper.SkyInfo(material!.GetTexture(pictureId), material.GetVector(paramsId)));
    }
}
