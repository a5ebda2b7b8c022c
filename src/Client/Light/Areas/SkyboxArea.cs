using Engine.Graphics;
using KX.Game;

namespace KX;

/// <summary>A place that brings another sky. It stays until something else changes it.</summary>
public sealed class SkyboxArea : AreaComponent
{
    /// <summary>In seconds.</summary>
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

/// <summary>What a layer of the sky shows, as people choose it: a strip of a picture that has eight of them.</summary>
[Record]
public sealed class SkyInfo
{
    private const float Strip = 0.125f;

    private static readonly PropertyId pictureId = "_SkyTex";
    private static readonly PropertyId paramsId = "_SkyParams";

    public Texture2D? skyTex;

    /// <summary>How many strips it takes, and the number of the first.</summary>
    public int texH = 1;
    public int texId;

    /// <summary>How high it begins, and how much of the height it fills.</summary>
    public float skyOffset = 0.5f;
    public float skyScale = 0.5f;

    public SkyboxHelper.SkyInfo GetSkyInfo() => new(skyTex, new Vector4(texH * Strip, texId * Strip, skyOffset, skyScale));

    public void FromSkyInfo(SkyboxHelper.SkyInfo info)
    {
        skyTex = info.skyTex as Texture2D;
        (texH, texId) = ((int)MathF.Round(info.skyParams.X / Strip), (int)MathF.Round(info.skyParams.Y / Strip));
        (skyOffset, skyScale) = (info.skyParams.Z, info.skyParams.W);
    }

    /// <summary>Takes what a layer shows now.</summary>
    public void FromMaterial(Material? material)
    {
        if (material) FromSkyInfo(new SkyboxHelper.SkyInfo(material!.GetTexture(pictureId), material.GetVector(paramsId)));
    }
}
