using Engine.Rendering;

namespace KX.Game;

/// <summary>Gives its object's renderer a place on a light map.</summary>
public class CopyLightmapSetting : Behaviour
{
    public int lightmapIndex;
    public Vector4 lightmapScaleOffset;

    protected override void OnAdded() => BakedLight.Put(GetComponent<Renderer>(), lightmapIndex, lightmapScaleOffset);
}
