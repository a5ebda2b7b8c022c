using Engine.Rendering;

namespace KX;

/// <summary>A place with another sun.</summary>
public sealed class MainLightArea : AreaComponent
{
    public const string TAG_MAINLIGHT = "MainLight";

    private static readonly VolumeStack<MainLightArea> triggerList = new(static volume => WorldLook.Override(volume.Look, seconds: 0));

    /// <summary>Where it shines to, in degrees.</summary>
    public Vector3 rotation;
    public Color color = Color.White;
    public float intensity;

    private LookChange Look => new()
    {
        SunLight = FindLight(),
        Sun = new SunLook { sceneLightColor = color, sceneLightIntensity = intensity },
        SunDirection = new SunDirection(Mathx.Euler(rotation)),
    };

    /// <summary>Takes what the sun is like now.</summary>
    public void CopyValue()
    {
        if (FindLight() is { } light) (rotation, color, intensity) = (light.Transform.EulerAngles, light.Color, light.Intensity);
    }

    protected override void OnEnterArea() => triggerList.Add(this);

    protected override void OnLeaveArea() => triggerList.Remove(this);

    private static Light? FindLight() => GameObject.FindWithTag(TAG_MAINLIGHT).OrNull()?.GetComponentInChildren<Light>();
}
