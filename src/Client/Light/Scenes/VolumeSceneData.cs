using Engine.Physics;
using Engine.Rendering;
using KX.Game;

namespace KX;

/// <summary>A box-shaped volume with lighting and fog of its own. The scale of its object is its size.</summary>
public sealed class VolumeSceneData : Behaviour
{
    /// <summary>The light that <see cref="sun"/> changes; null for the scene's sun.</summary>
    public Light? sceneLight;
    public Light? charactorLight;

    /// <summary>Duration of the transition in seconds, on entering and on leaving.</summary>
    public float transitionTime = 5;

    // ---- Settings inside the volume --------------------------------------------------------------------------

    [Spread] public SunLook sun;
    [Spread] public FigureLook figures;
    [Spread] public AmbientLook ambient;
    public float fogStart = 15;
    public float fogEnd = 30;
    public float fogPow = 1;
    public Color fogColor = Color.Grey;
    [Spread] public HollowFog hollowFog = new() { heightFogColor = Color.Black };

    private BoxCollider box = null!;

    /// <summary>The volume's lighting and fog. Its distance fog is left out if the scene has none.</summary>
    public LookChange curVariableSceneData => new()
    {
        Sun = sun,
        Figures = figures,
        Ambient = ambient,
        Fog = GlobalSceneData.Instance is { useGlobalFog: true } ? FogSetting.Between(fogStart, fogEnd, fogPow, fogColor) : null,
        HollowFog = hollowFog,
        SunLight = sceneLight,
        FigureLight = charactorLight,
    };

    public bool Contains(Vector3 place)
    {
        var offset = Vector3.Abs(Transform.InverseTransformPoint(place) - box.Center);
        return Vector3.Min(offset, box.Size / 2) == offset;
    }

    protected override void OnAdded()
    {
        // The collider only defines the volume: entities must not collide with it.
        box = GameObject.GetOrAddComponent<BoxCollider>();
        box.Enabled = false;
        box.Size = Transform.LocalScale;
        Transform.LocalScale = Vector3.One;
    }

    protected override void OnEnable() => SceneVolumes.Add(this);

    protected override void OnFrame() => SceneVolumes.Update();

    protected override void OnDisable() => SceneVolumes.Remove(this);
}
