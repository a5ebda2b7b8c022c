namespace KX;

/// <summary>The baked light of a template, with all that the scene had when it was baked.</summary>
[Record]
public sealed class PrefabLightmapData
{
    public string[] mRendererNames = [];

    /// <summary>Where each lies in its light map: scale (x, y) and offset (z, w).</summary>
    public Vector4[] mRendererScaleOffsets = [];
    public string[] lightMapPathes = [];
    public SerializeGlobalSceneData globalSceneData = new();
    public List<DirectLightData> directLightDatas = [];
    public LightSettingData lightSettingData = new();
}
