namespace KX;

/// <summary>The baked light of a prefab, with all lighting settings that the scene had at the time.</summary>
[Record]
public sealed class PrefabLightmapData
{
    public string[] mRendererNames = [];

    /// <summary>The position of each renderer in its light map: scale (x, y) and offset (z, w).</summary>
    public Vector4[] mRendererScaleOffsets = [];
    public string[] lightMapPathes = [];
    public SerializeGlobalSceneData globalSceneData = new();
    public List<DirectLightData> directLightDatas = [];
    public LightSettingData lightSettingData = new();
}
