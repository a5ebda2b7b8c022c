using Engine.Physics;
using Engine.Rendering;
using KX.Game;

namespace KX;

/// <summary>A box in which a scene has another light and another fog, as large as its object's scale says.</summary>
public sealed class VolumeSceneData : Behaviour
{
    /// <summary>The scene's own sun when none is named.</summary>
    public Light? sceneLight;
    public Light? charactorLight;

    /// <summary>Seconds until all is as the box has it, and again after it was left.</summary>
    public float transitionTime = 5;

    // ---- How it is in the box --------------------------------------------------------------------------------

    [Spread] public SunLook sun;
    [Spread] public FigureLook figures;
    [Spread] public AmbientLook ambient;
    public float fogStart = 15;
    public float fogEnd = 30;
    public float fogPow = 1;
    public Color fogColor = Color.Grey;
    [Spread] public HollowFog hollowFog = new() { heightFogColor = Color.Black };

    private BoxCollider box = null!;

    /// <summary>The same as one value. Its fog only counts in a scene that has some.</summary>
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
        var way = Vector3.Abs(Transform.InverseTransformPoint(place) - box.Center);
        return Vector3.Min(way, box.Size / 2) == way;
    }

    protected override void OnAdded()
    {
        // The box only says where it is: nobody is to run against it.
        box = GameObject.GetOrAddComponent<BoxCollider>();
        box.Enabled = false;
        box.Size = Transform.LocalScale;
        Transform.LocalScale = Vector3.One;
    }

    protected override void OnEnable() => SceneVolumes.Add(this);

    protected override void OnFrame() => SceneVolumes.Update();

    protected override void OnDisable() => SceneVolumes.Remove(this);
}
