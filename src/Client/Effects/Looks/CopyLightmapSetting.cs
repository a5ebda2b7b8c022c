using Engine.Rendering;

namespace KX.Game;

/// <summary>Assigns a region of a light map to its object's renderer.</summary>
public class CopyLightmapSetting : Behaviour
{
    public int lightmapIndex;
    public Vector4 lightmapScaleOffset;

    protected override void OnAdded() => BakedLight.Assign(GetComponent<Renderer>(), lightmapIndex, lightmapScaleOffset);
}
