namespace KX;

/// <summary>The baked light of a prefab, with all lighting settings of its scene. Only stored: the client doesn't apply it.</summary>
[Record]
public sealed class PrefabLightmapData
{
    public string[] mRendererNames = [];

    /// <summary>For each renderer, the scale (x, y) and offset (z, w) from its texture coordinates to those of its light map.</summary>
    public Vector4[] mRendererScaleOffsets = [];
    public string[] lightMapPathes = [];
    public SerializeGlobalSceneData globalSceneData = new();
    public List<DirectLightData> directLightDatas = [];
    public LightSettingData lightSettingData = new();
}
